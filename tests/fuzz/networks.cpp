// links: test_boat
#include <algorithm>
#include <cmath>

#include "bench/boat/bus_boat.h"
#include "fuzz/fuzz.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/data/gnss_decoder.h"
#include "n2k/data/ident_xml.h"
#include "n2k/data/pgn_decoder.h"
#include "n2k/devices/reprogramming.h"
#include "n2k/devices/roll_call.h"
#include "n2k/devices/sensor_input.h"
#include "n2k/devices/sharing.h"
#include "n2k/eth/bootp.h"
#include "n2k/eth/unit_services.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr std::uint8_t kUs = 5, kThem = 9;

/** Frames of 13 bytes each: identifier, length, data. */
struct tCanInput : host::CanLine {
  bool Read(tCanFrame& frame) override {
    if (rest.size() < 13 || ++reads % 8 == 0) return false;
    frame = {tCanFrame::Extended, LoadLittle<std::uint32_t>(rest.data()), rest[4]};
    std::ranges::copy(rest.subspan(5, 8), frame.data.begin());
    rest = rest.subspan(13);
    return true;
  }
  bool Write(const tCanFrame&) override { return true; }
  tBytes rest;
  int reads = 0;
};

std::string CanSeed(std::vector<tN2kMessage> messages) {
  messages.insert(messages.begin(),
                  tN2kMessage({kAddressClaimPgn}).Put<std::uint64_t>(tNameFields{7}.ToWire()));
  std::string seed;
  for (tN2kMessage& message : messages) {
    message.source = kThem;
    for (const tCanFrame& frame : FramesOf(message)) {
      const auto record =
          tN2kMessage().Put<std::uint32_t>(frame.id).Byte(frame.length).Append(frame.data);
      seed.append(record.Bytes().begin(), record.Bytes().end());
    }
  }
  return seed;
}

bool FuzzCanFrames(tBytes bytes) {
  tCanInput line;
  const auto stack = std::make_unique<tN2kStack>();
  stack->Open(line, {.name = tNameFields{8}.ToWire()}, kUs, 0);
  tRollCall rollCall(*stack);
  tImageReceiver receiver(*stack);
  tGnssReport report;
  *BusData() = {};
  tDataStorageProxy::SetStore(nullptr);
  std::int64_t now = 0;
  // Each reader gets every message: it must not count on the length that goes with its PGN.
  const auto hear = [&](const tN2kMessage& message) {
    if (message.pgn == kAddressClaimPgn) rollCall.OnClaim(message, *BusData());
    rollCall.OnProductInformation(message, *BusData());
    rollCall.OnMakersInformation(message, *BusData());
    if (tN2kDevice* device = BusData()->DeviceAt(message.source)) DecodeN2kPgn(message, *device);
    DecodeGnssPgn(message, 0, report);
    receiver.OnOffer(message, now);
    receiver.OnPacket(message, now);
    ReadSerialNumber(message, kUs);
    TakeEngineSettings(message);
    TakeFluidWarning(message);
    TakeVesselLayout(message);
    if (message.pgn == kWaypointListPgn) TakeSharedWaypoints(message);
  };
  for (; now < 600; now += 150) stack->Poll(now, hear);
  stack->SendByTransport(tN2kMessage({kGroupFunctionPgn, 6, kThem}).Unused(20));
  for (line.rest = bytes; line.rest.size() >= 13; now += 10) stack->Poll(now, hear);
  return report.satellites.count <= kMostSatellites && std::abs(report.fix.latitude) <= kHalfPi;
}

tN2kMessage ToUs(tPgn pgn, const tByteVector& data) { return tN2kMessage({pgn, 6, kUs}, data); }

FUZZ(
    FuzzCanFrames,
    {CanSeed({DepthMessage(9, 1), GnssPositionMessage(0, {}), WaypointMessage({}),
              ProductInformation({}), tN2kMessage({kSatellitesPgn}).Unused(2).Byte(2).Unused(24, 1),
              tN2kMessage({kEngineDynamicPgn}).Unused(26, 1), VesselLayoutMessage(3, {9, 9, 0})}),
     CanSeed({tImageOffer{.size = 300}.Message(), ImagePacketMessage(kUnitProductCode, 1, {}),
              SerialNumberMessage(kUs, 1), IsoRequest(kPgnListPgn, kUs),
              ToUs(kGroupFunctionPgn,
                   {0, 0, 0xEE, 0, 255, 255, 255, 255, 255, 255, 2, 5, 205, 2, 1, 1})}),
     CanSeed({ToUs(kTransportControlPgn, {16, 9, 0, 2, 255, 0, 0xED, 1}),
              ToUs(kTransportDataPgn, {1, 1, 2, 3, 4, 5, 6, 7}), ToUs(kTransportDataPgn, {2, 8, 9}),
              IsoRequest(kWindPgn), IsoRequest(kWindPgn), IsoRequest(kWindPgn),
              ToUs(kTransportControlPgn, {17, 3, 1, 255, 255, 0, 0xED, 1})})})

const tEthHost kOwn = {{2, 0, 0, 0, 0, 1}, 0x0A000001}, kPeer = {{2, 0, 0, 0, 0, 2}, 0x0A000002};

/** Frames behind a byte with their length. */
struct tEthernetInput : host::EthernetLine {
  int Receive(std::span<std::uint8_t> room) override {
    const tBytes frame = rest.empty() ? rest : Head(rest.subspan(1), rest[0]);
    rest = Tail(rest, 1 + frame.size());
    std::ranges::copy(frame, room.begin());
    return static_cast<int>(frame.size());
  }
  bool Send(tBytes frame) override {
    longest = std::max(longest, frame.size());
    return true;
  }
  tBytes rest;
  std::size_t longest = 0;
};

std::string Framed(const tByteVector& frame) {
  return static_cast<char>(frame.size()) + std::string(frame.begin(), frame.end());
}

std::string Datagram(std::uint16_t port, const tByteVector& data) {
  tByteVector udp;
  for (const std::size_t word :
       {std::size_t{9}, std::size_t{port}, 8 + data.size(), std::size_t{0}}) {
    AppendBig(udp, static_cast<std::uint32_t>(word), 2);
  }
  Append(udp, data);
  return Framed(tIpPacket{kPeer, kOwn, tIpPacket::Udp, 0, udp}.Frame());
}

bool FuzzEthernetFrames(tBytes bytes) {
  tEthernetInput line;
  line.rest = bytes;
  tIpLayer layer(line, kOwn.mac, [](int) { std::abort(); });
  layer.SetOwnIp(kOwn.ip);
  const tUnitServices services(
      layer, bytes.size() % 2 ? tUnitServices::tRole::Client : tUnitServices::tRole::Server);
  layer.Pump();
  return line.longest <= 255;
}
FUZZ(FuzzEthernetFrames,
     {Framed(tArpPacket{false, kPeer, kOwn}.Frame()) +
      Framed(tIpPacket{kPeer, kOwn, tIpPacket::Icmp, 0, tByteVector(20, 8)}.Frame()) +
      Datagram(tUnitServices::kPort, {1, 4, 1, 255}) +
      Datagram(tUnitServices::kPort, {2, 1, 7, 7}) + Datagram(tUnitServices::kPort, {3, 4, 7, 7}) +
      Datagram(0xC000, {0, 0, 3, 32, 0, 0, 2, 88, 0, 0, 2, 87, 16, 1, 2, 3, 4})})

bool FuzzBootpReply(tBytes bytes) {
  const auto lease = ReadBootpReply(bytes);
  return !lease || lease->ip != kNoIp;
}
FUZZ(FuzzBootpReply, {"....VMX1" + std::string(228, 1) + "\x63\x82\x53\x63" + std::string(40, 1)})

bool FuzzItemXml(tBytes bytes) {
  tDeviceDataIdent item;
  tXmlReader reader;
  if (reader.OpenMemory(bytes)) reader.Parse({DeviceDataIdentElement(item)});
  return item.data.datatype >= 0 && item.data.datatype <= tDataIdent::kNone;
}
FUZZ(FuzzItemXml, {"<?xml?>\n" + DeviceDataIdentXml({})})

}  // namespace
