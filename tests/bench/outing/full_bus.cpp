#include "bench/outing/full_bus.h"

#include "n2k/can/standard_messages.h"
#include "n2k/devices/device_manager.h"

namespace {

constexpr int kSensors = 38;
constexpr std::uint8_t kFirstSensor = 100;
/** The boat's own devices send one more. */
constexpr int kFramesAPoll = 18;
constexpr int kPollsAQuestion = 10;

std::vector<tN2kMessage> Readings(int sensor) {
  using std::int16_t, std::uint16_t;
  tN2kMessage battery({kBatteryPgn});
  battery.Byte(sensor).Put<int16_t>(1260 + sensor).Put<int16_t>(-15).Unused(3);
  tN2kMessage attitude({kAttitudePgn});
  attitude.Unused(3).Put<int16_t>(200).Put<int16_t>(-500).Unused(1);
  tN2kMessage rudder({kRudderPgn});
  rudder.Byte(0).Unused(3).Put<int16_t>(300).Unused(2);
  tN2kMessage direction({kDirectionDataPgn});  // takes several frames
  direction.Byte(0).Unused(5).Put<uint16_t>(10472).Put<uint16_t>(309).Unused(4);
  return {battery, attitude, rudder, direction, EnvironmentMessage(2, 19, {})};
}

}  // namespace

tFullBus::tFullBus(tCanBus& bus) : tTwinEngineBoat(bus), bus(bus) {
  for (int sensor = 0; sensor < kSensors; ++sensor) {
    const auto address = static_cast<std::uint8_t>(kFirstSensor + sensor);
    Add({address, {.manufacturer = 135, .function = 130, .deviceClass = 75}});
    for (tN2kMessage message : Readings(sensor)) {
      message.source = address;
      for (const tCanFrame& frame : FramesOf(message)) chatter.push_back(frame);
    }
  }
}

void tFullBus::Talk() {
  for (int i = 0; i < kFramesAPoll; ++i) bus.Send(chatter[next++ % chatter.size()]);
  questions.answered += static_cast<int>(TakeHeard(kAcknowledgementPgn).size());
  if (++polls % kPollsAQuestion != 0 || N2kOwnAddress() == kEverybody) return;
  Send(kFirstSensor, IsoRequest(kRudderPgn, N2kOwnAddress()));
  ++questions.asked;
  bus.TakeLog();  // it would grow for ever
}
