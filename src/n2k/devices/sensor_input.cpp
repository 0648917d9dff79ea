#include "n2k/devices/sensor_input.h"

#include <cstdlib>

#include "host/clock.h"
#include "n2k/can/introductions.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/wire_units.h"
#include "n2k/data/pgn_decoder.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_alarms.h"
#include "n2k/devices/fuel_commands.h"
#include "nav/gps/gps.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sonar_member.h"

namespace {

/** A sensor that is silent for longer has been off. */
constexpr int kSilenceMs = 10000;
/** How long a sounder without a depth keeps its place from others. They tell it every second. */
constexpr int kSounderPatienceMs = 3000;
constexpr tDataIdent kWaterSpeed = DataIdent(kSpeedData, kThroughWater);

std::int64_t Now() { return host::TheClock().Milliseconds(); }

/** Displays pass on what they hear, or what somebody practises with. */
bool IsDisplay(const tN2kName& name) {
  constexpr int kDisplays = 120;
  constexpr tNameFields kOwn;
  const bool isLikeThisUnit =
      name.deviceClass == kOwn.deviceClass && name.deviceFunction == kOwn.function;
  return name.deviceClass == kDisplays || isLikeThisUnit;
}

/** A setting stays as long as the device, and is for its screens alone. */
void KeepSetting(tN2kDevice& device, const tDataIdent& what, std::optional<double> value,
                 tBusData& bus) {
  tDataValue setting = tDataValue::Of(what, value);
  setting.SetFlag(tDataIdent::kNeverExpires, true);
  setting.SetFlag(tDataIdent::kNotOffered, true);
  bus.devices.hasNews |= device.values.Reading(what) != value;
  device.values.Refresh(setting);
}

/** Settings never grow old, so those of a sensor's last place would stay beside the new ones, and a
 *  warning that it gave there would never end. Only a storage module watches more than one tank. */
void ForgetOtherTanks(tN2kDevice& device, std::uint8_t instance, tBusData& bus) {
  if (device.ident.devicetype == kStorageDevice || !device.IsOwnProduct()) return;
  bus.devices.hasNews |= device.values.RemoveIf([=](const tDataIdent& what) {
    return (what.datatype == kFullLimitData || what.datatype == kEmptyLimitData) &&
           what.datainstance != instance;
  });
  std::erase_if(device.alarms, [=](const tDeviceAlarm& alarm) {
    return alarm.type <= tDeviceAlarm::kLowLevel && alarm.instance != instance;
  });
}

/** Told that it stands somewhere else now, or in something else, one of our sensors has but one new
 *  reading: the old one would go on beside it for ten seconds, as if the change had been refused. */
void ForgetOtherPlaces(tN2kDevice& device, const tDataIdent& reading, tBusData& bus) {
  const int type = device.ident.devicetype;
  const bool hasOneKind = type == kFluidLevelDevice || type == kTemperatureDevice;
  const bool hasOnePlace = type == kFluidLevelDevice || type == kFuelFlowDevice;
  if (!device.IsOwnProduct() || !(hasOneKind || hasOnePlace)) return;
  bus.devices.hasNews |= device.values.RemoveIf([&](const tDataIdent& what) {
    return what.datatype == reading.datatype &&
           ((hasOneKind && what.datamodifier != reading.datamodifier) ||
            (hasOnePlace && what.datainstance != reading.datainstance));
  });
}

/** What a level sensor says of each of its two warnings. */
enum tWarningState { kWarningOff = 0, kWarningGiven = 2, kWarningSeen = 3, kWarningLasting = 4 };

}  // namespace

void tSensorInput::Start() {
  if (kBoatSounder.Load().isThere) SonarMember().OnSounderDepth({});
}

void tSensorInput::OnMessage(const tN2kMessage& message) {
  const bool isTime = message.pgn == kSystemTimePgn;
  const tN2kName timeKeeper = isTime ? GPS().GetGpsSource().name : tN2kName();
  tDecoded decoded;
  std::optional<double> waterSpeed;
  tN2kName sender;
  {
    const auto bus = BusData();
    tN2kDevice* device = bus->DeviceAt(message.source);
    if (!device) return;
    sender = device->ident.name;
    if (isTime && (device->IsOwnProduct() || !sender.IsSameDevice(timeKeeper))) return;
    decoded = DecodeN2kPgn(message, *device);
    bus->devices.hasNews |= decoded.isNews;
    for (const tDataValue& reading : decoded.readings) {
      if (!reading.IsValid()) continue;
      ForgetOtherPlaces(*device, reading.ident, *bus);
      bus->fuel.NoteSource(reading.ident, *device, bus->devices);
      if (message.pgn != kSpeedPgn || !reading.ident.Matches(kWaterSpeed)) continue;
      if (bus->fuel.speedSource == tN2kName::Any()) bus->fuel.speedSource = sender;
      if (bus->fuel.speedSource.IsSameDevice(sender)) waterSpeed = reading.value;
    }
  }
  RaiseDeviceAlarms(sender, decoded.newAlarms);
  if (waterSpeed) LogWaterSpeed(*waterSpeed);
  if (message.pgn == kSensorTemperaturePgn && !decoded.readings.empty()) {
    LendTemperature(decoded.readings.front());
  }
  if (message.pgn == kDepthPgn && !decoded.readings.empty()) {
    LendDepth(sender, message, decoded.readings.front());
  }
}

void tSensorInput::LogWaterSpeed(double knots) {
  constexpr double kMsAnHour = 3600 * 1000;
  const std::int64_t now = Now();
  const std::int64_t elapsed = now - std::exchange(lastSpeedMs, now).value_or(now);
  const double hours = elapsed <= kSilenceMs ? static_cast<double>(elapsed) / kMsAnHour : 0;
  SonarMember().OnSpeedSensor(knots, knots * hours);
  ShowDistanceLog();
}

void tSensorInput::ShowDistanceLog() {
  const auto guard = Guard();
  const auto bus = BusData();
  tN2kDevice* sensor = bus->devices.Find(bus->fuel.speedSource);
  if (!sensor || !sensor->values.Reading(kWaterSpeed)) return;
  bus->devices.hasNews |=
      sensor->values.Refresh(tDataValue::Of(DataIdent(kWaterDistanceData), SonarMember().distance));
}

void tSensorInput::LendTemperature(const tDataValue& reading) {
  const std::size_t plug = reading.ident.datamodifier;
  if (plug >= lentMs.size()) return;
  lentMs[plug] = Now();
  SonarMember().OnThermometer(plug, {static_cast<float>(reading.value), reading.IsValid()});
}

/** One at a time, and a display only on a boat where no sounder has been heard. */
bool tSensorInput::IsSounderOfBoat(const tN2kName& sender) const {
  if (sounder == tN2kName::Any() || sounder.IsSameDevice(sender)) return true;
  if (IsDisplay(sender) != IsDisplay(sounder)) return IsDisplay(sounder);
  return !depthMs || Now() - *depthMs > kSounderPatienceMs;
}

void tSensorInput::LendDepth(const tN2kName& sender, const tN2kMessage& message,
                             const tDataValue& reading) {
  const bool isChosen = sounder.IsSameDevice(sender);
  if (!IsSounderOfBoat(sender) || !(reading.IsValid() || isChosen || !depthMs)) return;
  if (reading.IsValid()) {
    sounder = sender;
    depthMs = Now();
    if (!IsDisplay(sender) && !kBoatSounder.Load().isThere) {
      kBoatSounder.Save({true});
      kBoatSounder.Commit();
    }
  }
  // A sounder that has been told where its transducer sits counts from the keel or the surface already.
  // Others say 0, or a millimetre.
  constexpr std::size_t kOffsetAt = 5;
  constexpr int kLeastOffsetMm = 10;
  const bool isCalibrated =
      std::abs(message.Field<std::int16_t>(kOffsetAt).value_or(0)) >= kLeastOffsetMm;
  const float keel = isCalibrated ? 0 : kSonarCalibration.Load().keelOffset;
  SonarMember().OnSounderDepth({static_cast<float>(reading.value) + keel, reading.IsValid()});
}

void tSensorInput::UpdateFigures() {
  ShowDistanceLog();  // the user may have reset it
  if (depthMs && Now() - *depthMs > kSilenceMs) {
    depthMs.reset();
    SonarMember().OnSounderDepth({});
  }
  for (std::size_t plug = 0; plug < lentMs.size(); ++plug) {
    if (!lentMs[plug] || Now() - *lentMs[plug] <= kSilenceMs) continue;
    lentMs[plug].reset();
    SonarMember().OnThermometer(plug, {});
  }
  const auto guard = Guard();
  const tOwnSensors& own = OwnSensors();
  // What a PC plays takes the boat nowhere.
  const auto waterSpeed =
      MayTellSonar() ? own.sonar.values.Reading(kWaterSpeed) : std::optional<double>();
  const auto bus = BusData();
  bus->fuel.Update(bus->devices,
                   {waterSpeed, own.position.values.Reading(DataIdent(kSpeedData, kOverGround))});
}

void TakeEngineSettings(const tN2kMessage& message) {
  constexpr std::size_t kModelAt = 16;
  const auto bus = BusData();
  tN2kDevice* device = bus->DeviceAt(message.source);
  // Other displays send the same message as a command.
  if (!device || device->ident.devicetype == kGaugeDevice) return;
  KeepSetting(*device, DataIdent(kEngineSettingData), message.Field<std::uint8_t>(kModelAt), *bus);
}

void TakeFluidWarning(const tN2kMessage& message) {
  if (message.Size() < 6) return;
  const auto instance = static_cast<std::uint8_t>(*message.Bits(4, 0, 4));
  for (const int type : {tDeviceAlarm::kHighLevel, tDeviceAlarm::kLowLevel}) {
    const bool isHigh = type == tDeviceAlarm::kHighLevel;
    const std::uint32_t state = *message.Bits(5, isHigh ? 4 : 0, 4);
    const tDeviceAlarm alarm{type, instance,
                             state == kWarningGiven     ? 1
                             : state == kWarningLasting ? 2
                                                        : 0,
                             state != kWarningOff && state <= kWarningLasting};
    bool isNew = false;
    tN2kName sender;
    {
      const auto bus = BusData();
      tN2kDevice* device = bus->DeviceAt(message.source);
      if (!device) return;
      sender = device->ident.name;
      ForgetOtherTanks(*device, instance, *bus);
      isNew = SetDeviceAlarm(*device, alarm);
      bus->devices.hasNews |= isNew;
      KeepSetting(*device, DataIdent(isHigh ? kFullLimitData : kEmptyLimitData, 0, instance),
                  message.Field<std::int8_t>(isHigh ? 7 : 6), *bus);
    }
    if (!isNew) continue;
    if (alarm.IsActive()) RaiseDeviceAlarms(sender, {&alarm, 1});
    if (state == kWarningSeen) EndDeviceAlarm(type);
  }
}

void TakeVesselLayout(const tN2kMessage& message) {
  const auto bus = BusData();
  const auto code = message.Field<std::uint8_t>(9);
  if (!code || bus->isLayoutBeingEdited) return;
  const tVesselLayout layout{*code & 0x0F};
  bool isNews = !bus->isLayoutReceived || layout != bus->fuel.Layout();
  bus->isLayoutReceived = true;
  bus->fuel.SetLayout(layout);
  for (int tank = 0; tank < layout.Tanks(); ++tank) {
    const tBoatPlace place = *PlaceOfInstance(tank, layout.Tanks());
    const int size =
        message.Field<std::uint16_t>(3 + 2 * static_cast<std::size_t>(tank)).value_or(0);
    isNews |= size != VolumeField(bus->fuel.Capacity(place));
    bus->fuel.SetCapacity(place, size * wire::kVolumeStep);
  }
  bus->devices.hasNews |= isNews;
  if (isNews) KeepFuelSystem(bus->fuel);
}
