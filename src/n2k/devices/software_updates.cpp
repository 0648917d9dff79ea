#include "n2k/devices/software_updates.h"

#include "core/text/translate.h"
#include "host/clock.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_names.h"
#include "services/alarms/alarm_id.h"
#include "services/pclink/programming_screen.h"
#include "services/pclink/transfer_page.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/system.h"

namespace {

/** An update file begins with its version, and has the model's number in bytes 12 and 13. */
bool IsUpdate(const std::vector<std::uint8_t>& header, int model, tBytes version) {
  return header.size() == 14 && LoadLittle<std::uint16_t>(&header[12]) == model &&
         std::ranges::lexicographical_compare(version, Head(header, version.size()));
}

}  // namespace

void tSoftwareUpdates::Watch(tWatcher wanted) {
  const auto bus = BusData();
  watcher.swap(wanted);  // the old one ends outside the lock
}

void tSoftwareUpdates::BeginSending(std::uint16_t modelNumber, tImage image) {
  const auto bus = BusData();
  sender.Begin(modelNumber, std::move(image));
}

void tSoftwareUpdates::EndSending() { BeginSending(0, nullptr); }

bool tSoftwareUpdates::IsSending() const {
  const auto bus = BusData();
  return sender.IsSending();
}

bool tSoftwareUpdates::SendPacket(int packet) {
  const auto bus = BusData();
  return sender.SendPacket(packet);
}

void tSoftwareUpdates::QueuePackets(int first, int count) {
  const auto bus = BusData();
  sender.QueuePackets(first, count);
}

tImageReceiver::tProgress tSoftwareUpdates::Received() const {
  const auto bus = BusData();
  return receiver.Progress();
}

bool tSoftwareUpdates::IsReceiving() const {
  return Received().state == tImageReceiver::tState::Receiving;
}

void tSoftwareUpdates::KeepDemoMode(bool on) {
  const auto bus = BusData();
  keptDemoMode = on;
}

void tSoftwareUpdates::OnMessage(const tN2kMessage& message) {
  const std::int64_t now = host::TheClock().Milliseconds();
  if (message.pgn == kImageOfferPgn) return Receive([&] { receiver.OnOffer(message, now); });
  if (message.pgn == kImagePacketPgn) return Receive([&] { receiver.OnPacket(message, now); });
  const auto status = tImageStatus::Read(message);
  if (status && !IsReceiving()) OnStatus(*status);
}

void tSoftwareUpdates::Step() {
  Receive([this] {
    sender.Step();
    receiver.Step(host::TheClock().Milliseconds());
  });
}

void tSoftwareUpdates::Receive(const std::function<void()>& step) {
  std::optional<tLockedBusData> lock(std::in_place);
  const bool wasReceiving = receiver.IsReceiving();
  step();
  if (receiver.IsReceiving() == wasReceiving) return;
  const tImageReceiver::tProgress progress = receiver.Progress();
  const bool isWatched = watcher != nullptr;
  const auto demoMode = wasReceiving ? std::exchange(keptDemoMode, std::nullopt) : std::nullopt;
  lock.reset();

  if (!wasReceiving && !isWatched) ShowTransferPage();
  if (demoMode) kDemoModeSetting.Save({*demoMode});
  if (progress.state == tImageReceiver::tState::Verified) {
    ShowProgrammingScreen(progress.size - tImageReceiver::kHeaderBytes);
  }
}

void tSoftwareUpdates::OnStatus(const tImageStatus& status) {
  std::optional<tLockedBusData> bus(std::in_place);
  const tWatcher told = watcher;
  const tN2kDevice* known = (*bus)->DeviceAt(status.source);
  const tN2kDevice device = known && !told && !hasWarned ? *known : tN2kDevice();
  bus.reset();
  if (told) return told(status);
  if (std::exchange(hasWarned, true)) return;
  System().RaiseAlarm(kBusUpdateAlarm, Tr("%s is being updated.", {GetDeviceDisplayName(device)}));
}

void tSoftwareUpdates::LookForUpdate(const tN2kMessage& makersInformation) const {
  const tBytes version = Head(Tail(makersInformation.Bytes(), 36), 3);
  if (!looksForUpdates || version.size() < 3) return;
  const int model = *makersInformation.Raw<std::uint16_t>(2);
  const tFlashProxy flash;
  for (const tFileInfo& file : flash.Files()) {
    if (file.fileType != kDeviceUpdateFile) continue;
    if (!IsUpdate(flash.ReadFileRange(file.fileId, 0, 14), model, version)) continue;
    const auto bus = BusData();
    if (std::ranges::count(bus->updates, model, &tUpdateCandidate::modelNumber) == 0) {
      bus->updates.push_back({model, file.fileId});
    }
    return;
  }
}

void tSoftwareUpdates::OnRollCallComplete() {
  if (!BusData()->updates.empty()) looksForUpdates = false;
}
