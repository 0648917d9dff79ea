#include "dialogs/service/updates/bus_update.h"

#include "core/little_endian.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/trace.h"
#include "dialogs/service/percent.h"
#include "dialogs/service/trade_knowledge.h"
#include "host/clock.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/products.h"
#include "n2k/devices/software_updates.h"

namespace {

constexpr int kSlowMs = 5000;
constexpr int kGoneMs = 50000;
constexpr std::uint32_t kSmallestBlockIndex = 5;

std::int64_t Now() { return host::TheClock().Milliseconds(); }

}  // namespace

tBusUpdate::tBusUpdate(tImage image) : file(std::move(image)) {
  const std::uint8_t* header = file->data();
  offer = {.modelNumber = LoadLittle<std::uint16_t>(header + 12),
           .version = {header[0], header[1], header[2]},
           .checksum = LoadLittle<std::uint16_t>(header + 4),
           .size = static_cast<std::uint32_t>(file->size())};
  N2kSoftwareUpdates().BeginSending(offer.modelNumber, file);

  const tProduct* product = FindProductByModel(offer.modelNumber);
  if (!product) return;
  const auto bus = BusData();
  for (const tN2kDevice& device : bus->devices) {
    if (!device.IsOwnProduct() || device.productCode != product->productCode) continue;
    devices.push_back({device.ident.address, device.ident.name.UniqueNumber(), Now()});
  }
}

tBusUpdate::~tBusUpdate() { N2kSoftwareUpdates().EndSending(); }

void tBusUpdate::Start() {
  isRunning = true;
  // The time that the user took to decide is nobody's silence.
  heardMs = Now();
  for (tDevice& device : devices) device.heardMs = heardMs;
  Offer(true);
}

void tBusUpdate::Offer(bool isStart) {
  offer.isStart = isStart;
  N2kSend(offer.Message());
}

tString tBusUpdate::ProductName() const {
  const tProduct* product = FindProductByModel(offer.modelNumber);
  return product ? tString(product->label) : Tr("Unknown Device");
}

int tBusUpdate::Percent() const {
  return PercentOf(furthestPacket * kImagePacketBytes, offer.size);
}

int tBusUpdate::Percent(const tDevice& device) const {
  return PercentOf(device.packetsDone * kImagePacketBytes, offer.size);
}

int tBusUpdate::PacketLimit() const {
  return static_cast<int>(offer.size) / kImagePacketBytes + 32;
}

bool tBusUpdate::IsForGauges() const {
  return offer.modelNumber == 601 || offer.modelNumber == 602;
}

tBusUpdate::tDevice* tBusUpdate::DeviceAt(std::uint8_t address) {
  const std::optional<tN2kName> name = BusData()->names[address];
  if (!name) {
    if (devices.empty()) isAnonymous = true;
    return nullptr;
  }
  const auto known = std::ranges::find(devices, name->UniqueNumber(), &tDevice::uniqueNumber);
  if (known == devices.end()) {
    return &devices.emplace_back(tDevice{address, name->UniqueNumber(), Now()});
  }
  known->address = address;
  return &*known;
}

std::optional<tString> tBusUpdate::OnStatus(const tImageStatus& status) {
  if (!isRunning) return std::nullopt;
  tDevice* device = DeviceAt(status.source);
  heardMs = Now();
  if (device) device->heardMs = heardMs;
  if (status.isPacketRequest) {
    OnPacketRequest(device, status.value);
    return std::nullopt;
  }
  switch (status.Code()) {
    case tImageStatus::WantsOffer:
      DbgPrintf("N2K Status: Requesting Program");
      Offer(false);
      (device ? device->nextPacket : nextPacket) = 0;
      if (device && !device->HasEnded()) {
        device->state = tDevice::Receiving;
        device->status = "Waiting";
      }
      return std::nullopt;
    case tImageStatus::Ready:
      OnReady(device, status);
      return std::nullopt;
    case tImageStatus::Complete:
      DbgPrintf("N2K Status: Programmed successfully, %d", status.source);
      OnDeviceEnded(device, tDevice::Complete, "Complete");
      if (device) device->packetsDone = PacketLimit();
      return std::nullopt;
    case tImageStatus::NotNewer:
      OnDeviceEnded(device, tDevice::Complete, "Code up to date");
      return Tr("Selected code is not newer than the code already in the %s module.",
                {kGpsModuleName});
    case tImageStatus::Failed:
      OnDeviceEnded(device, tDevice::Failed, "Checksum Error");
      return Tr("Checksum error in data transfer. Please try again.");
    default:
      DbgPrintf("N2K Status: Unknown code: 0x%X", static_cast<unsigned>(status.Code()));
      return Tr("Unknown error #%s", {IntText(status.Code())});
  }
}

void tBusUpdate::OnDeviceEnded(tDevice* device, tDevice::tState state, const char* status) {
  lastResult = state;
  if (!device) return;
  device->state = state;
  device->status = status;
}

void tBusUpdate::OnPacketRequest(tDevice* device, std::uint32_t wanted) {
  if (wanted >= static_cast<std::uint32_t>(PacketLimit())) return;
  const int packet = static_cast<int>(wanted);
  if (!N2kSoftwareUpdates().SendPacket(packet)) DbgPrintf("Output_ReprogramData error");
  furthestPacket = std::max(furthestPacket, packet);
  // One that waits for slower ones fetches its block by itself: the next is what it has not got yet.
  int& next = device ? device->nextPacket : nextPacket;
  if (packet == next) ++next;
  if (!device || device->HasEnded()) return;
  device->state = tDevice::Receiving;
  device->status = "Receiving";
  device->packetsDone = std::max(device->packetsDone, packet);
}

void tBusUpdate::OnReady(tDevice* device, const tImageStatus& status) {
  if ((status.value >> 8 & 0xFF) > kSmallestBlockIndex) {
    return DbgPrintf("N2K Status: %d asks for a block of no known size", status.source);
  }
  if (device && !device->HasEnded()) {
    device->state = tDevice::Ready;
    device->status = "Receiving";
    device->packetsDone = std::max(device->packetsDone, device->nextPacket);
  }
  if (!AreAllReady() && !IsForGauges()) return;

  const int first = device ? device->nextPacket : nextPacket;
  nextPacket = std::min(first + status.Packets(), PacketLimit());
  N2kSoftwareUpdates().QueuePackets(first, nextPacket - first);
  furthestPacket = std::max(furthestPacket, nextPacket);
  for (tDevice& each : devices) {
    each.nextPacket = nextPacket;
    if (each.state == tDevice::Ready) each.state = tDevice::Receiving;
  }
}

/** Nobody waits for a device that has ended, or that has been silent for too long. */
bool tBusUpdate::AreAllReady() {
  for (tDevice& device : devices) {
    const std::int64_t silentMs = Now() - device.heardMs;
    if (device.state == tDevice::Unheard && silentMs <= kGoneMs) return false;
    if (device.state != tDevice::Receiving) continue;
    if (silentMs <= kSlowMs) return false;
    DbgPrintf("%d timed out", device.address);
    device.status = "Not Responding";
  }
  return true;
}

std::optional<tBusUpdate::tEnd> tBusUpdate::TakeEnd() {
  if (!isRunning) return std::nullopt;
  bool haveAllEnded = !devices.empty();
  bool isAnyGone = false;
  bool hasAnyFailed = lastResult == tDevice::Failed;
  for (const tDevice& device : devices) {
    if (device.state == tDevice::Complete && IsForGauges()) {
      isAnyGone = false;
      break;
    }
    hasAnyFailed = hasAnyFailed || device.state == tDevice::Failed;
    if (device.HasEnded()) continue;
    if (Now() - device.heardMs <= kGoneMs) {
      haveAllEnded = false;
      break;
    }
    isAnyGone = true;
  }
  const bool isSilent = Now() - heardMs > kGoneMs;
  const bool hasAnonymousEnded = isAnonymous && devices.empty() && lastResult;
  if (!haveAllEnded && !isSilent && !hasAnonymousEnded) return std::nullopt;

  isRunning = false;
  N2kSoftwareUpdates().EndSending();
  if (isAnyGone || isSilent) return tEnd::TimeOut;
  return hasAnyFailed ? tEnd::ChecksumError : tEnd::Success;
}
