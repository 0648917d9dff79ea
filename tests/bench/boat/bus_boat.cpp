#include "bench/boat/bus_boat.h"

#include <algorithm>
#include <utility>

#include "core/kernel_lock.h"
#include "kernel/tick.h"
#include "n2k/devices/products.h"

std::vector<tCanFrame> FramesOf(const tN2kMessage& message) {
  std::vector<tCanFrame> frames;
  const auto add = [&](const tN2kMessage& data) {
    frames.push_back(
        {tCanFrame::Extended, message.Identifier(), static_cast<std::uint8_t>(data.Size())});
    std::ranges::copy(data.Bytes(), frames.back().data.begin());
  };
  if (!IsFastPacket(message.pgn)) {
    add(message);
    return frames;
  }
  const tN2kMessage all = tN2kMessage().Put<std::uint8_t>(message.Size()).Append(message.Bytes());
  for (tBytes rest = all.Bytes(); !rest.empty(); rest = Tail(rest, 7)) {
    const tBytes piece = Head(rest, 7);
    add(tN2kMessage().Put<std::uint8_t>(frames.size()).Append(piece).Unused(7 - piece.size()));
  }
  return frames;
}

tBusBoat::tBusBoat(tCanBus& bus) : bus(bus), self(std::make_shared<tBusBoat*>(this)) {
  bus.Listen([this](const tCanFrame& frame) { frames.push_back(frame); });
  AddTickDuty(CanPoll, 10, [self = self](int ms) {
    if (*self) (*self)->Tick(ms);
  });
}

tBusBoat::~tBusBoat() {
  tKernelLock lock;
  *self = nullptr;
  bus.Listen({});
}

tBoatDevice& tBusBoat::Add(tBoatDevice device) {
  if (device.name.uniqueNumber == 0) device.name.uniqueNumber = 1000U + device.address;
  Answer(device, kAddressClaimPgn);
  return devices.emplace_back(std::move(device));
}

tBoatDevice& tBusBoat::At(std::uint8_t address) {
  const auto device = std::ranges::find(devices, address, &tBoatDevice::address);
  return devices.at(static_cast<std::size_t>(device - devices.begin()));
}

void tBusBoat::Send(std::uint8_t from, tN2kMessage message) {
  message.source = from;
  for (const tCanFrame& frame : FramesOf(message)) bus.Send(frame);
}

std::vector<tN2kMessage> tBusBoat::TakeHeard(std::uint32_t pgn) {
  auto taken = std::exchange(heard, {});
  std::erase_if(taken, [pgn](const tN2kMessage& message) { return message.pgn != pgn; });
  return taken;
}

void tBusBoat::Tick(int ms) {
  constexpr int kReportMs = 500;
  nowMs += ms;
  for (const tCanFrame& frame : std::exchange(frames, {})) {
    const tN2kMessage single(tN2kHeader::OfIdentifier(frame.id), Head(frame.data, frame.length));
    const tN2kMessage* whole =
        IsFastPacket(single.pgn) ? fastPackets.Take(single, single.Bytes(), nowMs) : &single;
    if (whole) Hear(*whole);
  }
  for (const tBoatDevice& device : devices) {
    // Not all at once: a real bus carries two frames in a millisecond.
    const bool isDue = (nowMs + device.address * 10) % kReportMs < ms;
    if (!isDue || !device.isOn || !device.report) continue;
    for (const tN2kMessage& message : device.report(device)) Send(device.address, message);
  }
}

void tBusBoat::Hear(const tN2kMessage& message) {
  heard.push_back(message);
  for (tBoatDevice& device : devices) {
    const bool isMeant = message.destination == kEverybody || message.destination == device.address;
    if (!device.isOn || !isMeant) continue;
    if (message.pgn == kRequestPgn) Answer(device, message.Bits(0, 0, 24).value_or(0));
    if (device.hear) device.hear(device, message);
  }
}

void tBusBoat::Answer(const tBoatDevice& device, std::uint32_t pgn) {
  if (device.isMute && pgn != kAddressClaimPgn) return;
  const tProduct* product = FindProductByModel(device.modelNumber);
  if (pgn == kAddressClaimPgn) {
    Send(device.address, tN2kMessage({kAddressClaimPgn}).Put<std::uint64_t>(device.name.ToWire()));
  } else if (pgn == kProductInformationPgn) {
    const std::uint16_t code = product ? product->productCode : 1;
    Send(device.address, ProductInformation({0, code, device.model, device.softwareVersion,
                                             device.name.uniqueNumber}));
  } else if (pgn == kMakerProductPgn && product) {
    tN2kMessage information = tN2kMessage::OfMaker(kMakerProductPgn);
    information.Put<std::uint16_t>(device.modelNumber)
        .PutText(device.model, 32)
        .Byte(1)
        .Byte(2)
        .Byte(3);
    Send(device.address, information);
  }
}
