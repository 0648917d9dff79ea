#include "n2k/devices/sensor_input.h"

#include <utility>

#include "core/lengths.h"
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
#include "userdata/settings/recordings.h"

namespace {

constexpr tDataIdent kWaterSpeed = DataIdent(kSpeedData, kThroughWater);

std::int64_t Now() { return host::TheClock().Milliseconds(); }

tWaterSource::tSender SenderOf(const tN2kDevice& device) {
  const tN2kName& name = device.ident.name;
  if (IsDisplay(name)) return {name, tWaterSource::Display};
  const bool isSurelySpeed = device.IsOwnProduct() && device.ident.devicetype == kSpeedDevice;
  return {name, isSurelySpeed ? tWaterSource::PaddleWheel : tWaterSource::Sensor};
}

/** What messages say of the water. */
struct tWaterRow {
  tPgn pgn;
  int type;
  int modifier;
  std::size_t sensor;
  bool isForThat = false;  // only who has such a sensor sends it
};
constexpr tWaterRow kWaterRows[] = {
    {kDepthPgn, kDepthData, 0, tWaterSensor::Sounder, true},
    {kSpeedPgn, kSpeedData, kThroughWater, tWaterSensor::SpeedSensor},
    {kSensorTemperaturePgn, kTemperatureData, 0, tWaterSensor::Thermometer, true},
    {kSensorTemperaturePgn, kTemperatureData, 1, tWaterSensor::Thermometer + 1, true},
    {kSensorTemperaturePgn, kTemperatureData, 2, tWaterSensor::Thermometer + 2, true},
    {kWeatherPgn, kTemperatureData, kWaterTemperature, tWaterSensor::Thermometer},
    {kEnvironmentPgn, kTemperatureData, kWaterTemperature, tWaterSensor::Thermometer},
    {kTemperaturePgn, kTemperatureData, kWaterTemperature, tWaterSensor::Thermometer},
};

/** Null for what is not about the water. */
const tWaterRow* WaterRowOf(std::uint32_t pgn, const tDataIdent& what) {
  const auto row = std::ranges::find_if(kWaterRows, [&](const tWaterRow& row) {
    return row.pgn == pgn && row.type == what.datatype && row.modifier == what.datamodifier;
  });
  return row == std::end(kWaterRows) ? nullptr : row;
}

/** Nobody but the user knows how far his keel reaches below the transducer: the offset that he has set
 *  takes the place of the sounder's own, which may count from the surface. */
tN2kMessage WithUsersKeel(const tN2kMessage& depth) {
  constexpr std::size_t kOffsetAt = 5;
  const float keel = kSonarCalibration.Load().keelOffset;
  if (keel == 0 || depth.Size() < kOffsetAt) return depth;
  return tN2kMessage(depth, Head(depth.Bytes(), kOffsetAt))
      .Put<std::int16_t>(keel / kFeetPerMetre * 1000)
      .Unused(1);
}

tN2kMessage WithUsersSpeed(const tN2kMessage& message, std::size_t throughWaterAt) {
  const auto speed = message.Field<std::uint16_t>(throughWaterAt);
  const int percent = 100 + kSonarCalibration.Load().speedPercent;
  if (!speed || percent == 100) return message;
  return tN2kMessage(message, Head(message.Bytes(), throughWaterAt))
      .Put<std::uint16_t>(*speed * percent / 100.0)
      .Append(Tail(message.Bytes(), throughWaterAt + sizeof(*speed)));
}

/** As if the sensor itself were calibrated, so that all that is worked out from it is right, too. */
tN2kMessage AsCalibrated(const tN2kMessage& message) {
  switch (message.pgn) {
    case kDepthPgn:
      return WithUsersKeel(message);
    case kSpeedPgn:
      return WithUsersSpeed(message, 1);
    case kDirectionDataPgn:
      return WithUsersSpeed(message, 8);
    default:
      return message;
  }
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
  const bool hasOneKind = MeasuresOneThing(device);
  const bool hasOnePlace =
      device.IsOwnProduct() && (type == kFluidLevelDevice || type == kFuelFlowDevice);
  bus.devices.hasNews |= device.values.RemoveIf([&](const tDataIdent& what) {
    return what.datatype == reading.datatype &&
           ((hasOneKind && what.datamodifier != reading.datamodifier) ||
            (hasOnePlace && what.datainstance != reading.datainstance));
  });
}

/** What a level sensor says of each of its two warnings. */
enum tWarningState { kWarningOff = 0, kWarningGiven = 2, kWarningSeen = 3, kWarningLasting = 4 };

}  // namespace

bool IsDisplay(const tN2kName& name) {
  constexpr int kDisplays = 120;
  constexpr tNameFields kOwn;
  const bool isLikeThisUnit =
      name.deviceClass == kOwn.deviceClass && name.deviceFunction == kOwn.function;
  return name.deviceClass == kDisplays || isLikeThisUnit;
}

void tSensorInput::Start() {
  const tBoatSensors boat = kBoatSensors.Load();
  if (boat.hasPlotter) SonarMember().ComeAboard();
  for (std::size_t sensor = 0; sensor < boat.has.size(); ++sensor) {
    if (!boat.has[sensor]) continue;
    SonarMember().OnSensor(sensor, {});
    if (boat.inUse[sensor] != tN2kName()) sources[sensor].Expect(boat.inUse[sensor]);
  }
}

void tSensorInput::OnMessage(const tN2kMessage& sent) {
  const tN2kMessage message = AsCalibrated(sent);
  const bool isTime = message.pgn == kSystemTimePgn;
  const tN2kName timeKeeper = isTime ? GPS().GetGpsSource().name : tN2kName();
  tDecoded decoded;
  tWaterSource::tSender sender;
  {
    const auto bus = BusData();
    tN2kDevice* device = bus->DeviceAt(message.source);
    if (!device) return;
    sender = SenderOf(*device);
    if (isTime && (device->IsOwnProduct() || !sender.name.IsSameDevice(timeKeeper))) return;
    decoded = DecodeN2kPgn(message, *device);
    bus->devices.hasNews |= decoded.isNews;
    const tVesselLayout before = bus->fuel.Layout();
    for (const tDataValue& reading : decoded.readings) {
      if (!reading.IsValid()) continue;
      ForgetOtherPlaces(*device, reading.ident, *bus);
      bus->fuel.NoteSource(reading.ident, *device, bus->devices);
    }
    bus->devices.hasNews |= bus->fuel.Layout() != before;
  }
  if (!decoded.newAlarms.empty()) RaiseDeviceAlarm(decoded.newAlarms.front().type);
  for (const tDataValue& reading : decoded.readings) {
    const tWaterRow* row = WaterRowOf(message.pgn, reading.ident);
    if (row) Lend(row->sensor, sender, row->isForThat, reading);
  }
}

void tSensorInput::Lend(std::size_t sensor, const tWaterSource::tSender& sender, bool isForThat,
                        const tDataValue& reading) {
  const bool isDisplay = sender.rank == tWaterSource::Display;
  const tBoatSensors known = kBoatSensors.Load();
  if (isDisplay && known.has[sensor]) return;
  if (!sources[sensor].Accepts(sender, reading.IsValid(), isForThat)) return;
  const bool isSpeed = sensor == tWaterSensor::SpeedSensor;
  if (reading.IsValid()) {
    tBoatSensors boat = known;
    if (!isDisplay) {
      // Until now the unit has counted the miles of the water that it makes up.
      if (isSpeed && !known.has[sensor]) SonarMember().ResetDistanceLog();
      boat.has[sensor] = true;
      // One that has left the boat is not waited for tomorrow.
      const tN2kName& owner = sources[sensor].Owner();
      boat.inUse[sensor] = BusData()->devices.Find(owner) ? owner : sender.name;
    } else if (sensor == tWaterSensor::Sounder && sender.name.Manufacturer() != kMakerCode) {
      boat.hasPlotter = true;  // while on a second unit of ours somebody may only be practising
    }
    if (boat != known) kBoatSensors.Save(boat);
    if (isSpeed) LogWaterSpeed(sender.name, reading.value);
  }
  SonarMember().OnSensor(sensor, {static_cast<float>(reading.value), reading.IsValid()});
  if (isSpeed) ShowDistanceLog();
}

void tSensorInput::LogWaterSpeed(const tN2kName& sender, double knots) {
  constexpr double kMsAnHour = 3600 * 1000;
  BusData()->fuel.speedSource = sender;
  const std::int64_t now = Now();
  const std::int64_t elapsed = now - std::exchange(lastSpeedMs, now).value_or(now);
  const bool isGap = elapsed > tWaterSource::kSilenceMs;
  if (!isGap) SonarMember().OnSailed(knots * static_cast<double>(elapsed) / kMsAnHour);
}

void tSensorInput::ShowDistanceLog() {
  const auto guard = Guard();
  const auto bus = BusData();
  tN2kDevice* sensor = bus->devices.Find(bus->fuel.speedSource);
  if (!sensor || !sensor->values.Reading(kWaterSpeed)) return;
  bus->devices.hasNews |=
      sensor->values.Refresh(tDataValue::Of(DataIdent(kWaterDistanceData), SonarMember().distance));
}

void tSensorInput::UpdateFigures() {
  EndEngineAlarms();
  ShowDistanceLog();  // the user may have reset it
  for (std::size_t sensor = 0; sensor < sources.size(); ++sensor) {
    // The user may have taken back his settings since, and the sensor with them.
    const bool isSilent = sources[sensor].TakeSilent() && SonarMember().HasSensor(sensor);
    if (isSilent) SonarMember().OnSensor(sensor, {});
  }
  const auto guard = Guard();
  const tOwnSensors& own = OwnSensors();
  // What a PC plays takes the boat nowhere, unless the user practises with it.
  const auto waterSpeed =
      kSonarSimulator.Load().on ? own.sonar.values.Reading(kWaterSpeed) : std::optional<double>();
  const auto bus = BusData();
  bus->fuel.Update(bus->devices,
                   {waterSpeed, own.position.values.Reading(DataIdent(kSpeedData, kOverGround))});
  kFuelSystem.Save(bus->fuel.ToKeep());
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
    {
      const auto bus = BusData();
      tN2kDevice* device = bus->DeviceAt(message.source);
      if (!device) return;
      ForgetOtherTanks(*device, instance, *bus);
      isNew = SetDeviceAlarm(*device, alarm);
      bus->devices.hasNews |= isNew;
      KeepSetting(*device, DataIdent(isHigh ? kFullLimitData : kEmptyLimitData, 0, instance),
                  message.Field<std::int8_t>(isHigh ? 7 : 6), *bus);
    }
    if (!isNew) continue;
    if (alarm.IsActive()) RaiseDeviceAlarm(type);
    if (state == kWarningSeen) EndDeviceAlarm(type);
  }
}

void TakeVesselLayout(const tN2kMessage& message) {
  const auto bus = BusData();
  const auto code = message.Field<std::uint8_t>(9);
  if (!code || bus->isLayoutBeingEdited) return;
  const tVesselLayout layout{*code & 0x0F};
  if (layout.Engines() == 0) return;  // a new device does not know the boat yet
  bool isNews = !bus->isLayoutReceived || layout != bus->fuel.Layout();
  bus->isLayoutReceived = true;
  bus->fuel.SetLayout(layout);
  for (int tank = 0; tank < layout.Tanks(); ++tank) {
    const tBoatPlace place = *PlaceOfInstance(tank, layout.Tanks());
    const auto size = message.Field<std::uint16_t>(3 + 2 * static_cast<std::size_t>(tank));
    if (!size) continue;
    isNews |= *size != VolumeField(bus->fuel.Capacity(place));
    bus->fuel.SetCapacity(place, *size * wire::kVolumeStep);
  }
  bus->devices.hasNews |= isNews;
}
