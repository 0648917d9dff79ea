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
constexpr int kNetworkSilenceMs = 10000;

/** The chart follows the bottom, unless somebody has stopped it to look at it. */
void FollowBottom(float depth) {
  const tSonarRange shown = LoadOfPreset(kSonarRange);
  if (!shown.autoRange || !shown.sonarOn) return;
  const auto range = RangeForBottom(shown, depth, kUnitSettings.Load());
  if (!range) return;
  SaveOfPreset(kSonarRange, *range);
  System().PostEvent(kSonarSettingsEvent);
}

void ShowTemperature(std::size_t plug, const tReading& celsius) {
  OwnSensors().temperature.values.Set(kTemperatureData, kTemperaturePlugs[plug], celsius.value,
                                      celsius.isValid);
}

/** A sensor that falls silent leaves its last figure, which blinks. */
void Take(std::optional<tReading>& last, const tReading& now) {
  if (now.isValid || !last) {
    last = now;
  } else {
    last->isValid = false;
  }
}

}  // namespace

void tSonarMember::OnColumn() {
  // Under load the charts draw two columns at a time.
  skipsColumn = EventGenerator().load.IsBusy() && !skipsColumn;
  System().PostEvent(skipsColumn ? kDepthEvent : kSonarColumnEvent);
}

void tSonarMember::ShowDepth(const tReading& shown, const tReading& other) {
  auto& values = OwnSensors().sonar.values;
  values.Set(kDepthData, 0, shown.value, shown.isValid);
  values.Set(kSecondDepthData, 0, other.value, other.isValid);
  alarms.OnDepth(shown);
}

void tSonarMember::OnDepth(const tSonarDepthEvent& event) {
  {
    const auto guard = Guard();
    depth = event.depth;
    is200kHz = event.is200kHz;
    const float keel = calibration.keelOffset;
    if (sounder && !kSonarSimulator.Load().on) {
      ShowDepth(*sounder, *sounder);  // again, lest a simulator's last depth stay
    } else {
      ShowDepth({depth.value + keel, depth.isValid},
                {event.otherDepth.value + keel, event.otherDepth.isValid});
    }
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetDepth(event.depth);
  if (event.depth.isValid) FollowBottom(event.depth.value);
  System().PostEvent(kDepthEvent);
}

void tSonarMember::OnSounderDepth(const tReading& feet) {
  {
    const auto guard = Guard();
    Take(sounder, feet);
    if (kSonarSimulator.Load().on) return;
    ShowDepth(*sounder, *sounder);
  }
  System().PostEvent(kDepthEvent);
}

void tSonarMember::ForgetSounder() {
  const auto guard = Guard();
  sounder.reset();
}

void tSonarMember::OnTemperatures(const tSonarTemperatureEvent& event) {
  bool isFirst = false;
  auto celsius = event.celsius;
  {
    const auto guard = Guard();
    isFirst = temperatures.Samples().empty();
    const auto plugs = static_cast<std::size_t>(GetModelSensorInputs());
    const bool isPlayed = kSonarSimulator.Load().on;
    for (std::size_t plug = 0; plug < plugs; ++plug) {
      if (!isPlayed) celsius[plug] = thermometers[plug].value_or(celsius[plug]);
      ShowTemperature(plug, celsius[plug]);
    }
    temperatures.Add(host::TheClock().Milliseconds(), celsius);
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetTemperatures(event.celsius);
  if (isFirst) System().PostEvent(kBusDataEvent);  // who lists readings has some more
  System().PostEvent(kWaterTemperatureEvent);
}

void tSonarMember::OnThermometer(std::size_t plug, const tReading& celsius) {
  const auto guard = Guard();
  Take(thermometers.at(plug), celsius);
  if (!kSonarSimulator.Load().on) ShowTemperature(plug, *thermometers[plug]);
}

void tSonarMember::ShowSpeed(const tReading& knots) const {
  if (!GetSensorOption()) return;
  auto& values = OwnSensors().sonar.values;
  values.Set(kSpeedData, kThroughWater, knots.value, knots.isValid);
  values.Set(kWaterDistanceData, 0, distance, knots.isValid);
}

void tSonarMember::OnWaterSpeed(const tSonarSpeedEvent& event) {
  tReading speed = event.knots;
  {
    const auto guard = Guard();
    speed.value = static_cast<float>(Calibrated(speed.value));
    const std::int64_t now = host::TheClock().Milliseconds();
    const bool isOnNetwork = networkSpeedMs && now - *networkSpeedMs <= kNetworkSilenceMs;
    if (speedSensor) speedSensor->isValid = isOnNetwork;
    const bool isPlayed = !speedSensor || kSonarSimulator.Load().on;
    if (speed.isValid && lastSpeedMs && isPlayed && !isOnNetwork) {
      distance += speed.value * static_cast<double>(now - *lastSpeedMs) / kMsPerHour;
      kWaterDistanceLog.Save({distance});
    }
    lastSpeedMs = speed.isValid ? std::optional(now) : std::nullopt;
    ShowSpeed(isPlayed ? speed : *speedSensor);
  }
  for (tLogRecorder* recorder : LogRecorders()) recorder->SetWaterSpeed(speed);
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

void tSonarMember::LoadDistanceLog() {
  const auto guard = Guard();
  distance = kWaterDistanceLog.Load().nauticalMiles;
}

void tSonarMember::OnSpeedSensor(double knots, double nauticalMiles) {
  const auto guard = Guard();
  networkSpeedMs = host::TheClock().Milliseconds();
  distance += Calibrated(nauticalMiles);
  kWaterDistanceLog.Save({distance});
  speedSensor = {static_cast<float>(Calibrated(knots)), true};
  if (!kSonarSimulator.Load().on) ShowSpeed(*speedSensor);
}

void tSonarMember::ResetDistanceLog() {
  const auto guard = Guard();
  distance = 0;
  kWaterDistanceLog.Save({distance});
  OwnSensors().sonar.values.Set(kWaterDistanceData, 0, distance, true);
}

tSonarMember& SonarMember() {
  static auto& member = *new tSonarMember;
  return member;
}

bool MayTellSonar() { return kSonarSimulator.Load().on; }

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
