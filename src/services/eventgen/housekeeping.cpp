#include "services/eventgen/housekeeping.h"

#include <algorithm>

#include "services/eventgen/disclaimer.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/log_recorder.h"
#include "services/eventgen/orphan_waypoints.h"
#include "services/eventgen/storage_watch.h"
#include "services/sensors/own_sensors.h"
#include "services/testservice/tests.h"
#include "ui/shell/unit_steps.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recordings.h"

namespace {

constexpr int kSecond = 1000;
constexpr int kMinute = 60 * kSecond;

void WatchStorage() {
  static tStorageWatch watch;
  int secondsLeft = tLogRecorder::kEndless;
  for (tLogRecorder* log : LogRecorders()) secondsLeft = std::min(secondsLeft, log->SecondsLeft());
  const tDataStorageProxy store;
  watch.Check(store->IsStorageLow(), store->IsRefusing(), secondsLeft);
}

void ReadSupply() {
  const tSupply supply = Tests().Supply();
  const auto guard = Guard();
  OwnSensors().internal.values.Set(kSupplyVoltageData, 0, supply.centivolts, true);
}

void FlushLogs() {
  for (tLogRecorder* log : LogRecorders()) log->Flush();
}

void CountSecond() {
  const auto guard = Guard();
  ++UnitTotals().seconds;
}

void LoadTotals() {
  const tUnitTotals stored = kUnitTotals.Load();
  const auto guard = Guard();
  // What has been counted until now belongs to it.
  UnitTotals().distance += stored.distance;
  UnitTotals().seconds += stored.seconds;
}

/** Who switches the unit on, or resets it, sees what it measures, and no card fills up unnoticed. */
void StopRecordings() {
  kSonarSimulator.Save({{.movesBoat = kSonarSimulator.Load().movesBoat}});
  kRadarSimulator.Save({{.movesBoat = kRadarSimulator.Load().movesBoat}});
  tSonarLogSettings sonar = kSonarLogSettings.Load();
  sonar.on = false;
  kSonarLogSettings.Save(sonar);
  tRadarLogSettings radar = kRadarLogSettings.Load();
  radar.on = false;
  kRadarLogSettings.Save(radar);
}

void SaveTotals() {
  const auto guard = Guard();
  kUnitTotals.Save(UnitTotals());
}

void OnPowerOff() {
  SaveTotals();
  for (tLogRecorder* log : LogRecorders()) log->Stop();
}

}  // namespace

tUnitTotals& UnitTotals() {
  static tUnitTotals totals;
  return totals;
}

void StartHousekeeping() {
  StartDisclaimer();
  tEventGenerator& system = EventGenerator();
  system.startUp.Add({tStartUpStep::Resume, {tComponent::DataStorage}, {}, LoadTotals});
  system.startUp.Add({tStartUpStep::Resume, {tComponent::DataStorage}, {}, StopRecordings});
  system.startUp.Add(
      {tStartUpStep::Waypoints, {}, {tStartUpStep::Settings}, DeleteOrphanWaypoints});
  system.startUp.Add(
      {tStartUpStep::Disclaimer, {tComponent::Database}, {tStartUpStep::Settings}, ShowDisclaimer});
  system.ticks.Add({tTickStep::Storage, 10 * kSecond, WatchStorage, 10 * kSecond});
  system.ticks.Add({tTickStep::Supply, kSecond, ReadSupply});
  system.ticks.Add({tTickStep::SonarLog, 5 * kMinute, FlushLogs});
  system.ticks.Add({tTickStep::OperatingTime, kSecond, CountSecond, kSecond});
  // Many boats switch off at the battery.
  system.ticks.Add({tTickStep::OperatingTime, kMinute, SaveTotals, kMinute});
  AddUnitStep(tUnitMoment::SettingsReset, StopRecordings);
  AddUnitStep(tUnitMoment::PowerOffBegins, OnPowerOff);
}
