// What the user of an outing does to his unit.

#include "bench/outing/outing.h"

#include <atomic>

#include "bench/outing/lap.h"
#include "instruments/overlays/overlay_set.h"
#include "kernel/host/device_keys.h"
#include "kernel/idle.h"
#include "kernel/task.h"
#include "n2k/data/catalogue.h"
#include "nav/gps/gps.h"
#include "nav/navigator/navigator.h"
#include "radar/logs/radar_log_recorder.h"
#include "radar/radar_manager.h"
#include "recordings/log_path.h"
#include "sonar/logs/sonar_log_recorder.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/map_view.h"

namespace {

constexpr int kFullMapSlot = 0;
constexpr int kRoutePoints = 16 * lap::kMarks;  // for more than a day
constexpr const char* kRouteName = "Round the island";

void SetUpDevices() {
  constexpr int kScannerBaudIndex = 8;
  kSonarSimulator.Save({});
  kRadarSimulator.Save({});
  kGpsSimulator.Save({});
  kWaasRequirement.Save({});
  const tSerialPortSettings ports = kSerialPortSettings.Load();
  if (!ports.port1.radar || ports.HasExternalGps()) {
    kSerialPortSettings.Save({.port1 = {.baudIndex = kScannerBaudIndex, .radar = true}});
  }
  if (!GPS().IsTimeZoneKnown()) GPS().SetLocal(GPS().Utc() - 4 * 3600);
}

int StoreRoute() {
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetRouteCount(); ++i) {
    const int route = store->GetRouteAt(i);
    if (store->GetRouteName(route) == kRouteName) return route;
  }
  std::array<int, lap::kMarks> marks;
  for (int i = 0; i < lap::kMarks; ++i) {
    tWaypoint mark;
    mark.position = tMercatorPoint(lap::Mark(i));
    mark.name = "Mark " + std::to_string(i + 1);
    if (store->AddWaypoint(mark, marks[i]) != kStored) return kNoItem;
  }
  int route = kNoItem;
  if (store->AddRoute(route) != kStored) return kNoItem;
  for (int i = 0; i < kRoutePoints; ++i) {
    store->InsertRoutePoint(route, i, marks[i % lap::kMarks]);
  }
  store->SetRouteName(route, kRouteName);
  return route;
}

/** Readings of the receiver, the navigator, the sonar and the bus; one of them on a dial. */
void ShowMapWithBoxes() {
  tOverlaySet boxes = LoadOverlayArray(kFullMapSlot);
  boxes.overlays.clear();
  for (const int type : {kSpeedData, kTrackData, kDistanceData, kDepthData, kTemperatureData,
                         kFuelRateData, kEngineRpmData}) {
    tDeviceDataIdent item(type, 0, true);
    FindDataSource(tDataIdent(item.data), item);
    boxes.overlays.emplace_back(item, tOverlaySize::Medium, tOverlay::kShowCaption);
  }
  boxes.overlays.back().SetStyle(tOverlayStyle::Dial);
  SaveOverlayArray(boxes);

  tMapViewState view;
  view.range = 6437;
  kMapViewState.Save(view);
  tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  Shell().NotifyDisplaySettingsChanged();
}

bool AreBothRecording() {
  return SonarLogRecorder().IsRecording() && RadarLogRecorder().IsRecording();
}

}  // namespace

void tOuting::OnTask(const std::function<void()>& body) {
  std::atomic<bool> isDone = false;
  StartTask(CreateTask(100, "Outing", [&] {
    body();
    isDone = true;
  }));
  AwaitAllTasks();
  while (!isDone) wait(5);
}

void tOuting::PressExit() {
  for (const tKeyMove move : {tKeyMove::Down, tKeyMove::Up}) {
    MoveDeviceKey(tDeviceKey::Exit, move);
    wait(100);
  }
}

void tOuting::ClosePopups() {
  for (int i = 0; i < 20 && ShownGroup().popups > 0; ++i) PressExit();
}

void tOuting::StartRadar() {
  constexpr int kLookMs = 500, kPatienceMs = 10000;
  tRadarState state = tRadarState::Off;
  for (int ms = 0; state != tRadarState::Transmitting && ms < kPatienceMs; ms += kLookMs) {
    OnTask([&] {
      state = Radar().GetState();
      if (state == tRadarState::Off && ms == 0) Radar().PowerOn();
      if (state == tRadarState::Standby) Radar().SetTransmitting(true);
    });
    wait(kLookMs);
  }
}

void tOuting::Record(const std::string& name) {
  OnTask([&] {
    constexpr std::int16_t kSpokeBytes = 300;  // as its dialog sets it
    kSonarLogSettings.Save({.on = true, .file = LogPathOf(kSonarLog, 0, name)});
    kRadarLogSettings.Save(
        {.on = true, .file = LogPathOf(kRadarLog, 0, name), .blockSize = kSpokeBytes});
  });
}

void tOuting::StopRecording() {
  OnTask([] {
    SonarLogRecorder().Stop();
    RadarLogRecorder().Stop();
  });
}

std::string tOuting::SetOut() {
  wait(500);
  OnTask(SetUpDevices);
  ClosePopups();
  StartRadar();
  wait(4000);  // a turn of the scanner, and the roll call of the bus

  bool isRecording = false;
  OnTask([&] {
    const int mark = [this] {
      tInterrupt interrupt;
      return lap::MarkAhead(second) % kRoutePoints;
    }();
    Navigator().FollowRoute({.route = StoreRoute(), .point = mark, .legFromStart = true});
    ShowMapWithBoxes();
    isRecording = AreBothRecording();
  });
  if (!isRecording) Record(kLogName);
  ClosePopups();
  wait(1000);
  return Missing();
}

std::string tOuting::Missing() {
  std::string missing;
  OnTask([&] {
    const tPresent now = PresentNow();
    tDeviceDataIdent engine;
    const std::pair<const char*, bool> parts[] = {
        {"position", now.nav.fix.valid && !now.nav.fix.simulated},
        {"bus", FindDataSource(tDeviceDataIdent(kEngineRpmData, 0, true).data, engine)},
        {"radar", Radar().GetState() == tRadarState::Transmitting},
        {"logs", AreBothRecording()},
        {"route", Navigator().FollowsRoute()},
        {"map", ShownGroup().Is(tPages::FullMap)},
    };
    for (const auto& [name, runs] : parts) {
      if (!runs) missing += std::string(missing.empty() ? "no " : ", no ") + name;
    }
  });
  return missing;
}
