#include "services/pclink/pc_link.h"

#include <algorithm>
#include <utility>

#include "core/checksum.h"
#include "core/kernel_lock.h"
#include "core/trace.h"
#include "host/clock.h"
#include "kernel/host/serial_ports.h"
#include "kernel/start.h"
#include "services/alarms/alarm_manager.h"
#include "services/eventgen/background.h"
#include "services/eventgen/event_generator.h"
#include "services/pclink/programming_screen.h"
#include "services/pclink/serial_number_line.h"
#include "services/pclink/transfer_page.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/page_names.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/serial_number.h"
#include "userdata/settings/sonar_chart.h"
#include "userdata/user_data_transfer.h"

namespace {

constexpr int kPort = 1;
constexpr int kServeMs = 50;
constexpr int kAskMs = 2000;
/** Who says nothing for so long in the middle of something has gone away. Another unit that sends
 *  software lets nine seconds pass before the first block. */
constexpr int kSilenceMs = 15000;
constexpr int kMostAsks = 1000;

constexpr std::array kRates{9600, 19200, 38400, 57600, 115200, 230400};
/** Where the second part of a software in blocks begins. */
constexpr int kSecondPart = 5242880;

constexpr std::uint8_t kPingKind = 0xBA;
constexpr std::uint8_t kPingProduct = 0xBE;

constexpr std::string_view kLineStart = "$PV";
constexpr std::size_t kLongestLine = 38;

std::int64_t Now() { return host::TheClock().Milliseconds(); }

/** A unit that was started for its tests and has got its user's data goes back to its user: from
 *  here on it works as after any other start. */
void EndTests() {
  ChooseTestMode({});
  AlarmManager().SetEnabled(true);
  kTestsSetting.Save({false});
  const tDataStorageProxy store;
  store->SetCurrentMode(kMapMode);
  store->SetModeCurrentGroup(kMapMode, GroupOf(tPages::FullMap));
  tGroupManagerProxy().Start();
}

}  // namespace

// ---- the port

void tPcLink::Open(int which, int baud) {
  {
    tKernelLock lock;
    port = which;
    mode = tMode::Listening;
    payload = {};
    blocks = nullptr;
    showsTransfer = userDataWanted = false;
    progress = {};
  }
  tSerialPorts::Close(which);
  tSerialPorts::Open(which, baud, [this](auto bytes) { Receive(bytes); });
}

void tPcLink::Close() {
  tKernelLock lock;
  tSerialPorts::Close(std::exchange(port, -1));
}

bool tPcLink::HasPort(int which) const {
  tKernelLock lock;
  return port == which;
}

void tPcLink::Send(std::span<const std::uint8_t> bytes) const {
  if (!tSerialPorts::Write(port, bytes)) DbgPrintf("PC link: the PC does not read");
}

void tPcLink::SetRate(int baud) const { tSerialPorts::SetBaudRate(port, baud); }

std::uint64_t tPcLink::SerialNumber() const {
  tKernelLock lock;
  return serialNumber;
}

void tPcLink::SetSerialNumber(std::uint64_t number) {
  tKernelLock lock;
  isNumberToStore |= std::exchange(serialNumber, number) != number;
}

tPcLink::tProgress tPcLink::Progress() const {
  tKernelLock lock;
  tProgress now = progress;
  if (blocks) {
    now.blocksExpected = blocks->Blocks();
    now.blocksReceived = blocks->Received();
    now.bytesBuffered = blocks->Buffered();
  }
  return now;
}

void tPcLink::Note(const std::function<void(tProgress&)>& change) {
  tKernelLock lock;
  change(progress);
}

// ---- what comes, byte by byte, in the interrupt

void tPcLink::Receive(std::span<const std::uint8_t> bytes) {
  lastByteMs = Now();
  while (!bytes.empty()) {
    if (mode == tMode::Blocks) return blocks->Append(bytes);
    if (mode == tMode::Payload) {
      const int room = progress.bytesExpected - progress.bytesReceived;
      const auto taken = bytes.first(std::min(bytes.size(), static_cast<std::size_t>(room)));
      std::ranges::copy(taken, payload.Get() + progress.bytesReceived);
      progress.bytesReceived += static_cast<int>(taken.size());
      return;  // nothing more is expected before it has been looked at
    }
    ReceiveByte(bytes.front());
    bytes = bytes.subspan(1);
  }
}

void tPcLink::ReceiveByte(std::uint8_t byte) {
  if (mode == tMode::Line) return OnLineByte(static_cast<char>(byte));
  if (mode == tMode::NewRate) return OnRateByte(byte);
  std::ranges::copy(window.begin() + 1, window.end(), window.begin());
  window.back() = byte;
  if (std::ranges::equal(std::span(window).first(kLineStart.size()), kLineStart)) {
    mode = tMode::Line;
    line.clear();
  } else if (const auto header = ReadPcHeader(window)) {
    OnHeader(*header);
  } else {
    return;
  }
  window = {};
}

void tPcLink::OnLineByte(char byte) {
  if (byte != '\r' && line.size() < kLongestLine) {
    line += byte;
    return;
  }
  mode = tMode::Listening;
  std::uint64_t number = serialNumber;
  const std::string answer = AnswerSerialNumberLine(line, number);
  SetSerialNumber(number);
  if (!answer.empty()) Send({reinterpret_cast<const std::uint8_t*>(answer.data()), answer.size()});
}

void tPcLink::OnRateByte(std::uint8_t byte) {
  rate.push_back(byte);
  if (rate.size() < 5) return;
  mode = tMode::Listening;
  const int baud = rate[0] << 16 | rate[1] << 8 | rate[2];
  const bool isPossible = baud >= kRates.front() && baud <= kRates.back();
  if (HasGoodChecksum(rate) && isPossible) SetRate(baud);
}

void tPcLink::OnHeader(const tPcHeader& header) {
  switch (header.command) {
    case kPcPing:
      if (header.length != 0 || header.kind != kPingKind || header.product != kPingProduct) return;
      progress.isPinged = true;
      return Send(MakePcFrame(kPcPing, std::array<std::uint8_t, 1>{1}, kPingKind, kPingProduct));
    case kPcNewRate:
      if (header.length != 3) return;
      rate.clear();
      mode = tMode::NewRate;
      return;
    case kPcUserDataGet:
      if (header.length == 0) {
        userDataWanted = true;
        return;
      }
      [[fallthrough]];
    case kPcUserData:
      return BeginPayload(tProgress::UserData, header.length);
    case kPcImage:
      if (IsForThisUnit(header)) BeginPayload(tProgress::Image, header.length);
      return;
    case kPcBlocks:
    case kPcMoreBlocks:
      if (IsForThisUnit(header)) BeginBlocks(header);
      return;
  }
}

bool tPcLink::IsForThisUnit(const tPcHeader& header) {
  progress = {.isPinged = progress.isPinged};
  progress.kind = header.kind;
  progress.product = header.product;
  progress.isWrongProduct = header.kind != kPcUnitKind || header.product != kPcUnitProduct;
  showsTransfer = true;
  return !progress.isWrongProduct;
}

void tPcLink::BeginPayload(tProgress::tWhat what, std::uint32_t length) {
  const int size = static_cast<int>(length) + 2;
  if (length == 0 || !payload.Allocate(size)) return;
  progress.receiving = what;
  progress.succeeded = false;
  progress.bytesExpected = size;
  progress.bytesReceived = 0;
  mode = tMode::Payload;
}

void tPcLink::BeginBlocks(const tPcHeader& header) {
  const auto index = static_cast<std::size_t>(header.RateIndex());
  if (index >= kRates.size() || header.Blocks() == 0) return;
  blocks = std::make_unique<tBlockStream>(header.Blocks());
  blockCommand = header.command;
  progress.receiving = tProgress::Blocks;
  progress.bytesReceived = header.command == kPcMoreBlocks ? kSecondPart : 0;
  asks = 0;
  nextAskMs = Now() + kAskMs;
  mode = tMode::Blocks;
  SetRate(kRates[index]);
}

// ---- the work on it, on the task

bool tPcLink::HasWork() const {
  tKernelLock lock;
  return isNumberToStore || showsTransfer || userDataWanted || mode != tMode::Listening;
}

void tPcLink::Serve() {
  bool isNews, isAsked, isWhole, isSilent, hasBlocks;
  {
    tKernelLock lock;
    isNews = std::exchange(showsTransfer, false);
    isAsked = std::exchange(userDataWanted, false);
    isWhole = mode == tMode::Payload && progress.bytesReceived == progress.bytesExpected;
    hasBlocks = mode == tMode::Blocks;
    isSilent = mode != tMode::Listening && Now() - lastByteMs > kSilenceMs;
  }
  StoreSerialNumber();
  if (isNews) ShowTransfer();
  if (isAsked) SendUserData();
  if (isWhole) return TakePayload();
  if (isSilent) return GiveUp();
  if (hasBlocks) TakeBlocks();
}

void tPcLink::StoreSerialNumber() {
  tSerialNumber number;
  {
    tKernelLock lock;
    if (!std::exchange(isNumberToStore, false)) return;
    number = {serialNumber};
  }
  if (kSerialNumber.Load().value == number.value) return;
  if (kSerialNumber.Save(number)) kSerialNumber.Commit();
}

void tPcLink::ShowTransfer() {
  ShowTransferPage();
  tSonarRange range = LoadOfPreset(kSonarRange);
  range.sonarOn = false;
  SaveOfPreset(kSonarRange, range);
}

void tPcLink::TakePayload() {
  // Nobody else touches a payload that is whole.
  const std::span bytes(payload.Get(), static_cast<std::size_t>(progress.bytesExpected));
  const bool isGood = HasGoodChecksum(bytes);
  if (progress.receiving == tProgress::UserData) {
    if (isGood) StoreUserData(payload);
    return End(false);  // it succeeds when the data is in the store
  }
  if (!isGood) return GiveUp();
  ShowProgrammingScreen(progress.bytesExpected - 2);
  End(true);
}

void tPcLink::TakeBlocks() {
  while (true) {
    const auto result = blocks->TakeFrame();
    if (result == tBlockStream::Waiting) break;
    if (result == tBlockStream::Damaged && asks > kMostAsks) return GiveUp();
    if (result != tBlockStream::Block) continue;
    nextAskMs = Now() + kAskMs;
    Note([](auto& progress) { progress.bytesReceived += kPcBlockBytes; });
    if (!blocks->IsComplete()) continue;
    End(true);
    return SetRate(kBaud);
  }
  if (Now() >= nextAskMs) AskForBlock();
}

void tPcLink::AskForBlock() {
  nextAskMs = Now() + kAskMs;
  ++asks;
  const int next = blocks->Received();
  const std::array number{static_cast<std::uint8_t>(next >> 8), static_cast<std::uint8_t>(next)};
  Send(MakePcFrame(blockCommand, number));
}

void tPcLink::GiveUp() {
  DbgPrintf("PC link: a transfer was given up");
  End(false);
  SetRate(kBaud);
}

void tPcLink::End(bool succeeded) {
  tKernelLock lock;
  progress = Progress();
  progress.receiving = tProgress::Nothing;
  progress.succeeded = succeeded;
  payload = {};
  blocks = nullptr;
  mode = tMode::Listening;
}

void tPcLink::StoreUserData(const tRefArray<std::uint8_t>& file) {
  RunInBackground([this, file] {
    const std::span bytes(file.Get(), static_cast<std::size_t>(file.Size()) - 2);
    tDataStorage& store = *tDataStorageProxy().operator->();
    const tLoadReport report = LoadUserData(store, bytes, [this](int percent) {
      Note([&](auto& progress) { progress.storingPercent = percent; });
      System().PostEvent(kUserDataLoadingEvent);
    });
    Note([&](auto& progress) { progress.succeeded = report.result == kLoaded; });
    EndTests();
    System().PostEvent(kUserDataLoadedEvent);
    System().PostEvent(kUserDataEvent);
  });
}

void tPcLink::SendUserData() {
  RunInBackground([this] {
    const tUserData data = CopyUserData(*tDataStorageProxy().operator->());
    const tByteArray file = WriteUserDataFile(data, {}, [this](int percent) {
      Note([&](auto& progress) { progress.loadingPercent = percent; });
      System().PostEvent(kUserDataSavingEvent);
    });
    Send(MakePcFrame(kPcUserDataGet, file));
    System().PostEvent(kUserDataSavedEvent);
  });
}

tPcLink& PcLink() {
  static auto& link = *new tPcLink;
  return link;
}

void StartPcLink() {
  EventGenerator().ticks.Add({.step = tTickStep::PcLink,
                              .everyMs = kServeMs,
                              .run = [] { PcLink().Serve(); },
                              .hasWork = [] { return PcLink().HasWork(); }});
  EventGenerator().startUp.Add({tStartUpStep::Resume, {tComponent::DataStorage}, {}, [] {
                                  PcLink().SetSerialNumber(kSerialNumber.Load().value);
                                }});
  AddUnitStep(tUnitMoment::DisplayTest, [] { PcLink().Open(kPort); });
}
