#include "bench/boat/twin_engine_boat.h"

#include "core/lengths.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/products.h"

namespace {

using std::int16_t, std::uint16_t, std::uint32_t;
using tMessages = std::vector<tN2kMessage>;
using tSide = tTwinEngineBoat::tSide;

constexpr double kKelvin = 273.15;

tBoatDevice Ours(int address, tDeviceType type, int instance = 0) {
  const tProduct& product = *std::ranges::find(Products(), type, &tProduct::type);
  return {.address = static_cast<std::uint8_t>(address),
          .name = {.deviceInstance = instance, .function = 170, .deviceClass = 80},
          .model = product.label,
          .modelNumber = product.modelNumber};
}

tBoatDevice Foreign(std::uint8_t address, int maker, int deviceClass, int function) {
  return {address, {.manufacturer = maker, .function = function, .deviceClass = deviceClass}};
}

tMessages EngineReport(const tSide& side, int instance) {
  tN2kMessage rapid({kEngineRapidPgn, 2});
  rapid.Byte(instance).Put<uint16_t>(side.rpm * 4).Put<uint16_t>(1200).Byte(15).Unused(2);
  tN2kMessage slow({kEngineDynamicPgn, 2});
  slow.Byte(instance).Put<uint16_t>(side.oilKilopascals * 10).Put<uint16_t>((95 + kKelvin) * 10);
  slow.Put<uint16_t>((side.coolantCelsius + kKelvin) * 100)
      .Put<int16_t>(1420)
      .Put<int16_t>(side.litresAnHour * 10);
  slow.Put<uint32_t>(250 * 3600).Put<uint16_t>(900).Put<uint16_t>(300).Unused(1);
  slow.Put<uint16_t>(side.engineAlarms).Put<uint16_t>(0).Byte(65).Byte(70);
  tN2kMessage rated({kEngineStaticPgn});
  rated.Byte(instance).Put<uint16_t>(5500 * 4).Byte(2).Byte(1).Byte(2).Byte(1);
  tN2kMessage gearbox({kTransmissionPgn, 2});
  gearbox.Byte(instance)
      .Byte(0xFC)
      .Put<uint16_t>(3500)
      .Put<uint16_t>((95 + kKelvin) * 10)
      .Byte(0)
      .Unused(1);
  return {rapid, slow, rated, gearbox};
}

tN2kMessage FuelReport(const tSide& side, int instance) {
  tN2kMessage used = tN2kMessage::OfMaker(kFuelUsedPgn);
  used.Byte(instance)
      .Put<uint32_t>(side.litresUsed * 1e4)
      .Unused(4)
      .Put<uint32_t>(side.tripLitres * 1e4);
  return used.Put<uint32_t>(900e4).Unused(1).Put<int16_t>(250);
}

tMessages TankReport(const tSide& side, int instance) {
  tN2kMessage level({kFluidLevelPgn});
  level.Nibbles(instance, 0)
      .Put<int16_t>(side.levelPercent * 250)
      .Put<uint32_t>(side.tankLitres * 10)
      .Unused(1);
  tN2kMessage warnings = tN2kMessage::OfMaker(kFluidWarningPgn);
  warnings.Unused(2).Nibbles(instance, 0).Nibbles(side.emptyWarning, side.fullWarning);
  return {level, warnings.Byte(side.emptyPercent).Byte(side.fullPercent)};
}

/** Switches and limits, with which commands for tanks and flow sensors end. */
void TakeWarnings(tSide& side, const tN2kMessage& command) {
  const tBytes end = command.Bytes().last(3);
  const auto take = [](int& setting, int said, int same) {
    setting = said == same ? setting : said;
  };
  take(side.emptyWarning, end[0] & 0x0F, kSameNibble);
  take(side.fullWarning, end[0] >> 4, kSameNibble);
  take(side.emptyPercent, end[1], kSameSignedByte);
  take(side.fullPercent, end[2], kSameSignedByte);
}

}  // namespace

tTwinEngineBoat::tTwinEngineBoat(tCanBus& bus) : tBusBoat(bus) {
  gps.fix = {.valid = true, .is3D = true, .altitudeFt = 10, .speedKnots = 20, .course = kHalfPi};
  gps.fix.SetPosition(tLatLon::Degrees(41.45, -71.36));
  gps.satellites.dilution = {.pdop = 1.8F, .hdop = 1, .vdop = 1.5F};
  gps.utc = tDateTime(266'846'400);
  AddSide(0);
  AddSide(1);
  AddSensors();
}

void tTwinEngineBoat::AddSide(int instance) {
  tSide& side = sides[static_cast<std::size_t>(instance)];
  const auto add = [&](int port, tDeviceType type, auto report) {
    tBoatDevice& device = Add(Ours(port + instance, type, instance));
    device.report = [&side, report](const tBoatDevice& device) {
      return tMessages{report(side, device.name.deviceInstance)};
    };
    device.hear = [this, &side](auto& device, auto& message) { OnCommand(device, side, message); };
  };
  add(kPortEngine, kEngineDevice, EngineReport);
  add(kPortFlow, kFuelFlowDevice, FuelReport);
  add(kPortTank, kFluidLevelDevice, TankReport);
}

void tTwinEngineBoat::AddSensors() {
  Add(Foreign(kReceiver, 135, 60, 145)).report = [this](auto&) { return Sail(); };
  Add(Ours(kPaddleWheel, kSpeedDevice)).report = [this](auto&) {
    return tMessages{SpeedMessage(waterKnots)};
  };
  Add(Foreign(kSounder, 137, 60, 130)).report = [this](auto&) {
    return tMessages{DepthMessage(depthFeet, -0.001 * kFeetPerMetre)};
  };
  Add(Ours(kThermometer, kTemperatureDevice, 3)).report = [](const tBoatDevice& device) {
    tN2kMessage message = tN2kMessage::OfMaker(kSensorTemperaturePgn);
    return tMessages{
        message.Byte(device.name.deviceInstance).Put<uint16_t>((35 + kKelvin) * 100).Unused(3)};
  };
  Add(Ours(kTrimTabs, kTrimTabDevice)).report = [](auto&) {
    return tMessages{tN2kMessage({kTrimTabsPgn, 2}).Byte(30).Byte(55).Byte(1).Unused(5)};
  };
  Add(Foreign(kWeatherStation, 135, 80, 180)).report = [](auto&) {
    tN2kMessage wind({kWindPgn, 2});
    wind.Unused(1).Put<uint16_t>(620).Put<uint16_t>(7854).Byte(0xFA).Unused(2);
    return tMessages{wind, EnvironmentMessage(1, 21, 14.7)};
  };
}

tMessages tTwinEngineBoat::Sail() {
  tLatLon position = gps.fix.Position();
  position.Offset(gps.fix.speedKnots / 7200, gps.fix.course);
  gps.fix.SetPosition(position);
  if (++reports % 2 == 0) return {RapidPositionMessage(gps)};
  gps.utc = tDateTime(gps.utc.ToSeconds() + 1);
  return {DilutionMessage(0, gps), CourseAndSpeedMessage(0, gps), GnssPositionMessage(0, gps)};
}

void tTwinEngineBoat::OnCommand(tBoatDevice& device, tSide& side, const tN2kMessage& message) {
  const tDeviceType type = FindProductByModel(device.modelNumber)->type;
  const bool isTank = type == kFluidLevelDevice;
  if (message.pgn == kRequestPgn && message.Bits(0, 0, 24) == kVesselLayoutPgn && isTank) {
    tN2kMessage layout = tN2kMessage::OfMaker(kVesselLayoutPgn).Unused(1);
    for (const tSide& each : sides) layout.Put<uint16_t>(each.tankLitres * 10);
    return Send(device.address, layout.Unused(2).Byte(layoutCode));
  }
  if (message.pgn == kSetVesselLayoutPgn) {
    layoutCode = message.Bytes()[9];
    for (std::size_t i = 0; i < sides.size(); ++i) {
      if (const auto size = message.Field<uint16_t>(3 + 2 * i)) sides[i].tankLitres = *size / 10.0;
    }
  }
  const bool isCommand = message.pgn == kFuelFlowCommandPgn || message.pgn == kTankCommandPgn ||
                         message.pgn == kEngineSettingsPgn;
  if (!isCommand) return;
  const int command = message.Bytes()[2];
  const int instance = message.Bytes()[4];
  const bool isToIt = message.Bytes()[3] == device.address;
  const bool isToItsKind =
      message.Bytes()[3] == kEverybody && instance == device.name.deviceInstance;
  if (isTank && (isToIt || isToItsKind)) TakeWarnings(side, message);
  if (!isToIt) return;
  if (command == kSetUpCommand) device.name.deviceInstance = instance;
  if (message.pgn != kFuelFlowCommandPgn) return;
  if (command == 6 || command == 7)
    side.litresUsed = std::max(0.0, side.litresUsed - *message.Raw<uint16_t>(9) / 10.0);
  if (command == 8 || command == 11) side.litresUsed = 0;
  if (command == 14) side.tripLitres = 0;
}
