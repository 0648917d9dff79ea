#include "services/sensors/sonar_member.h"

#include "host/clock.h"
#include "kernel/host/device_model.h"
#include "kernel/host/hardware.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/log_recorder.h"
#include "services/sensors/automatic_range.h"
#include "services/sensors/own_sensors.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/settings/recordings.h"

namespace {

constexpr double kMsPerHour = 3600 * 1000;

/** The chart follows the bottom, unless somebody has stopped it to look at it. */
void FollowBottom(float depth) {
  const tSonarRange shown = LoadOfPreset(kSonarRange);
  if (!shown.autoRange || !shown.sonarOn) return;
  const auto range = RangeForBottom(shown, depth, kUnitSettings.Load());
  if (!range) return;
  SaveOfPreset(kSonarRange, *range);
  System().PostEvent(kSonarSettingsEvent);
}

}  // namespace

void tSonarMember::OnColumn() {
  // Under load the charts draw two columns at a time.
  skipsColumn = EventGenerator().load.IsBusy() && !skipsColumn;
  System().PostEvent(skipsColumn ? kDepthEvent : kSonarColumnEvent);
}

void tSonarMember::ShowDepth() {
  const tWaterReading& depth = water[tWaterSensor::Sounder];
  const tSonarSimulator simulator = kSonarSimulator.Load();
  const tKeptReading shown = depth.Shown(simulator);
  const tKeptReading other = depth.IsPlayedShown(simulator) ? otherDepth : shown;
  auto& values = OwnSensors().sonar.values;
  values.Set(kDepthData, 0, shown);
  values.Set(kSecondDepthData, 0, other);
  // A simulator that somebody has forgotten must not hide a shoal.
  alarms.OnDepth(depth.Measured().hasValue ? depth.Measured() : shown);
}

void tSonarMember::ShowSpeed() const {
  if (!GetSensorOption()) return;
  const tKeptReading knots = water[tWaterSensor::SpeedSensor].Shown(kSonarSimulator.Load());
  auto& values = OwnSensors().sonar.values;
  values.Set(kSpeedData, kThroughWater, knots);
  values.Set(kWaterDistanceData, 0, distance, knots.isValid);
}

void tSonarMember::Show(std::size_t sensor) {
  if (sensor == tWaterSensor::Sounder) return ShowDepth();
  if (sensor == tWaterSensor::SpeedSensor) return ShowSpeed();
  const std::size_t plug = sensor - tWaterSensor::Thermometer;
  const tKeptReading celsius = water[sensor].Shown(kSonarSimulator.Load());
  auto& values = OwnSensors().temperature.values;
  const bool isListed = values.Find(DataIdent(kTemperatureData, kTemperaturePlugs[plug]));
  if (!isListed && !celsius.isValid) return;  // a plug that only the network has, silent so far
  values.Set(kTemperatureData, kTemperaturePlugs[plug], celsius);
}

void tSonarMember::ComeAboard() {
  const auto guard = Guard();
  if (!HasSensor(tWaterSensor::Sounder)) alarms.BeginAnew();
  for (tWaterReading& reading : water) {
    if (!reading.HasSensor()) reading.Measure({});
  }
}

void tSonarMember::OnSensor(std::size_t sensor, const tReading& now) {
  {
    const auto guard = Guard();
    if (sensor == tWaterSensor::Sounder) {
      ComeAboard();
      // What was said of the water that is played must not keep the first warning of the boat's back.
      if (now.isValid && !water[sensor].Measured().hasValue) alarms.BeginAnew();
    }
    water.at(sensor).Measure(now);
    Show(sensor);
  }
  if (sensor == tWaterSensor::Sounder) System().PostEvent(kDepthEvent);
}

void tSonarMember::ForgetSensors() {
  const auto guard = Guard();
  water = {};
}

bool tSonarMember::HasSensor(std::size_t sensor) const {
  const auto guard = Guard();
  return water.at(sensor).HasSensor();
}

bool tSonarMember::IsChartsDepthShown() const {
  return kSonarSimulator.Load().on || !HasSensor(tWaterSensor::Sounder);
}

tReading tSonarMember::DepthOfPlace(bool isReal) const {
  const tWaterReading& depth = water[tWaterSensor::Sounder];
  if (isReal) return depth.Measured();
  return IsChartsDepthShown() ? depth.Played() : tReading();
}

void tSonarMember::OnDepth(const tSonarDepthEvent& event) {
  tReading shown;
  {
    const auto guard = Guard();
    depth = event.depth;
    is200kHz = event.is200kHz;
    const float keel = calibration.keelOffset;
    water[tWaterSensor::Sounder].Play({depth.value + keel, depth.isValid});
    otherDepth.Take({event.otherDepth.value + keel, event.otherDepth.isValid});
    ShowDepth();
    shown = water[tWaterSensor::Sounder].Shown(kSonarSimulator.Load());
    shown.value -= keel;  // which comes on top when it is played
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetDepth(shown);
  if (event.depth.isValid) FollowBottom(event.depth.value);
  System().PostEvent(kDepthEvent);
}

void tSonarMember::OnTemperatures(const tSonarTemperatureEvent& event) {
  bool isFirst = false;
  auto celsius = event.celsius, ofBoat = celsius;
  {
    const auto guard = Guard();
    isFirst = temperatures.Samples().empty();
    const auto plugs = static_cast<std::size_t>(GetModelSensorInputs());
    for (std::size_t plug = 0; plug < plugs; ++plug) {
      const std::size_t sensor = tWaterSensor::Thermometer + plug;
      water[sensor].Play(celsius[plug]);
      celsius[plug] = water[sensor].Shown(kSonarSimulator.Load());
      ofBoat[plug] = water[sensor].Shown({});
      Show(sensor);
    }
    temperatures.Add(host::TheClock().Milliseconds(), ofBoat);
    shownTemperatures.Add(host::TheClock().Milliseconds(), celsius);
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetTemperatures(celsius);
  if (isFirst) System().PostEvent(kBusDataEvent);  // who lists readings has some more
  System().PostEvent(kWaterTemperatureEvent);
}

void tSonarMember::OnWaterSpeed(const tSonarSpeedEvent& event) {
  tReading shown;
  {
    const auto guard = Guard();
    tWaterReading& speed = water[tWaterSensor::SpeedSensor];
    tReading played = event.knots;
    if (!event.isCalibrated)
      played.value *= static_cast<float>(100 + calibration.speedPercent) / 100;
    speed.Play(played);
    const std::int64_t now = host::TheClock().Milliseconds();
    if (played.isValid && lastSpeedMs && !speed.HasSensor()) {
      distance += played.value * static_cast<double>(now - *lastSpeedMs) / kMsPerHour;
      kWaterDistanceLog.Save({distance});
    }
    lastSpeedMs = played.isValid ? std::optional(now) : std::nullopt;
    ShowSpeed();
    shown = speed.Shown(kSonarSimulator.Load());
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetWaterSpeed(shown);
  System().PostEvent(kWaterSpeedEvent);
}

void tSonarMember::OnPing(const tSonarPingDataEvent& event) {
  {
    const auto guard = Guard();
    (event.is50kHz ? ping50kHz : ping200kHz) = event.ping;
    alarms.OnPing(event.ping);
  }
  if (event.is50kHz == is200kHz) return;
  for (tLogRecorder* recorder : LogRecorders()) recorder->WritePing(event.ping);
}

void tSonarMember::OnGainLevels(const tSonarGainLevelsEvent& event) {
  {
    const auto guard = Guard();
    gainLevels = event.levels;
  }
  System().PostEvent(kSonarGainEvent);
}

void tSonarMember::OnLogPosition(const tSonarLogPositionEvent& event) {
  const auto guard = Guard();
  log = event.log;
  logMs = host::TheClock().Milliseconds();
}

void tSonarMember::ForgetPlayed() {
  const auto guard = Guard();
  for (tWaterReading& reading : water) reading.ForgetPlayed();
  otherDepth = {};
}

void tSonarMember::LoadDistanceLog() {
  const auto guard = Guard();
  distance = kWaterDistanceLog.Load().nauticalMiles;
}

void tSonarMember::OnSailed(double nauticalMiles) {
  const auto guard = Guard();
  distance += nauticalMiles;
  kWaterDistanceLog.Save({distance});
}

void tSonarMember::ResetDistanceLog() {
  const auto guard = Guard();
  distance = 0;
  kWaterDistanceLog.Save({distance});
  ShowSpeed();
}

tSonarMember& SonarMember() {
  static auto& member = *new tSonarMember;
  return member;
}

bool MayTellSonar(std::size_t sensor) {
  return kSonarSimulator.Load().on && !SonarMember().HasSensor(sensor);
}

void StartSonarMember() {
  tEventGenerator& system = EventGenerator();
  tSonarMember& member = SonarMember();

  auto& mail = system.mail;
  mail.Handle<tSonarNewColumnEvent>([&](auto&) { member.OnColumn(); });
  mail.Handle<tSonarDepthEvent>([&](auto& event) { member.OnDepth(event); });
  mail.Handle<tSonarTemperatureEvent>([&](auto& event) { member.OnTemperatures(event); });
  mail.Handle<tSonarSpeedEvent>([&](auto& event) { member.OnWaterSpeed(event); });
  mail.Handle<tSonarPingDataEvent>([&](auto& event) { member.OnPing(event); });
  mail.Handle<tSonarGainLevelsEvent>([&](auto& event) { member.OnGainLevels(event); });
  mail.Handle<tSonarLogPositionEvent>([&](auto& event) { member.OnLogPosition(event); });

  WhenSaved<tSonarAlarmSettings>([&](const tSonarAlarmSettings& settings) {
    const auto guard = Guard();
    member.alarms.Set(settings);
  });
  WhenSaved<tSonarCalibration>([&](const tSonarCalibration& settings) {
    const auto guard = Guard();
    member.calibration = settings;
  });
  system.startUp.Add(
      {tStartUpStep::Resume, {tComponent::DataStorage}, {}, [&] { member.LoadDistanceLog(); }});
  system.startUp.Add({tStartUpStep::Settings, {tComponent::DataStorage}, {}, [] {
                        TellOwner(kSonarAlarmSettings.Load());
                        TellOwner(kSonarCalibration.Load());
                      }});
}
