#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "bench/can_bus.h"
#include "n2k/can/fast_packet.h"
#include "n2k/can/introductions.h"
#include "userdata/n2k_name.h"

/** A device of a simulated network. */
struct tBoatDevice {
  std::uint8_t address = 0;
  tNameFields name = {};
  std::string model = "Sensor";
  std::string softwareVersion = "1.2.3";
  /** A row of Products(), or 0 for another maker's. */
  std::uint16_t modelNumber = 0;
  /** Off, it neither sends nor answers. */
  bool isOn = true;
  /** It sends, but does not answer yet. */
  bool isMute = false;
  /** What it sends twice a second. */
  std::function<std::vector<tN2kMessage>(const tBoatDevice&)> report = {};
  /** Hears all that the unit sends to it or to everybody. */
  std::function<void(tBoatDevice&, const tN2kMessage&)> hear = {};

  tN2kName Name() const { return tN2kName::FromWire(name.ToWire()); }
};

/** Devices at the other end of the unit's CAN bus, which live in instrument time. They tell who they
 *  are when they are asked. Make it after the kernel has started, and touch it only between the
 *  bench's waits. */
class tBusBoat {
 public:
  explicit tBusBoat(tCanBus& bus);
  virtual ~tBusBoat();

  /** It claims its address. The reference lasts. */
  tBoatDevice& Add(tBoatDevice device);
  tBoatDevice& At(std::uint8_t address);
  void Send(std::uint8_t from, tN2kMessage message);
  /** What the unit has sent of this PGN; all else that it has sent since the last call is dropped. */
  std::vector<tN2kMessage> TakeHeard(std::uint32_t pgn);
  const std::vector<tN2kMessage>& Heard() const { return heard; }

 private:
  void Tick(int ms);
  void Hear(const tN2kMessage& message);
  void Answer(const tBoatDevice& device, std::uint32_t pgn);

  tCanBus& bus;
  std::shared_ptr<tBusBoat*> self;  // the timer outlives the boat
  std::deque<tBoatDevice> devices;
  std::vector<tCanFrame> frames;
  tFastPacketReceiver fastPackets;
  std::vector<tN2kMessage> heard;
  int nowMs = 0;
};

/** A message as it goes over the wire. */
std::vector<tCanFrame> FramesOf(const tN2kMessage& message);
