#include "nav/navigator/demo_tour.h"

#include <algorithm>
#include <span>
#include <utility>

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "services/alarms/alarm_id.h"
#include "services/demo/demo_mode.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/keyserver/key_server.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/toolkit/system.h"
#include "userdata/settings/map_view.h"

namespace {

constexpr int kSoon = 4;  // seconds
constexpr int kBetweenReminders = 300;
constexpr int kBetweenNotices = 20;
constexpr int kNoticesForScene = 2;
constexpr int kNoticesAfterKey = 6;

constexpr tMercatorPoint kLake{4344178, -10614701};
constexpr tMercatorPoint kMiami{2961959, -8893740};

using enum tPages;
struct tScene {
  tPages pages;
  double miles;  // across the map
  int mapSource;
  const char* caption;
  tMercatorPoint place = kLake;
};
constexpr tScene kWithSonar[] = {
    {MapAndSonar, 0.6, 0, "Sonar chart beside a fishing map"},
    {SonarChart, 0.6, 0, "Actual sonar data recorded on an inland lake"},
    {Radar, 0.6, 0, "Actual radar data recorded on an inland lake"},
    {FullMap, 3.0, 1, "Seaquill data of Miami, Florida", kMiami},
    {Steering, 1.5, 0, "Navigation screen"},
};
constexpr tScene kWithoutSonar[] = {
    {Steering, 1.5, 0, "Sample route navigation"},
    {MapAndData, 2.0, 0, "Standard map data"},
    {Radar, 0.6, 0, "Actual radar data recorded on an inland lake"},
    {FullMap, 3.0, 1, "Seaquill data of Miami, Florida", kMiami},
};

std::span<const tScene> Scenes() {
  if (ModelHasSonar()) return kWithSonar;
  return kWithoutSonar;
}

bool HasPagesOf(const tScene& scene) {
  return IsPageUseful(ModeOf(scene.pages), GroupOf(scene.pages));
}

bool HasDemoMaps() {
  return std::ranges::count(DemoMode().ListFiles(), kDemoMapFile, &tFileInfo::fileType) > 0;
}

void ChooseMaps(int source) {
  bool hasChanged = false;
  for (int window = 0; window < kMapWindows; ++window) {
    tMapData data = kMapData.Load(window);
    if (std::exchange(data.source, source) == source) continue;
    kMapData.Save(data, window);
    hasChanged = true;
  }
  if (hasChanged) tFlashProxy().RefreshVolumes();
}

/** Without the maps of its place the scene shows the waters round the boat. */
void AimMaps(const tScene& scene, bool hasItsMaps) {
  constexpr double kMetresPerMile = 1609.344;
  for (int window = 0; window < kMapWindows; ++window) {
    tMapViewState view = kMapViewState.Load(window);
    view.range = scene.miles * kMetresPerMile / (window + 1);
    if (hasItsMaps) view.centre = view.cursor = scene.place;
    view.cursorActive = hasItsMaps && window == 0 && scene.pages == FullMap;
    kMapViewState.Save(view, window);
  }
}

}  // namespace

void tDemoTour::OnSimulation() { secondsLeft = DemoMode().IsOn() ? 1 : kBetweenReminders; }

void tDemoTour::OnDemoBegins() {
  secondsLeft = kSoon;
  noticesToScene = 1;
}

void tDemoTour::OnSecond(bool isSimulated) {
  if (--secondsLeft > 0) return;
  if (!DemoMode().IsOn()) {
    secondsLeft = kBetweenReminders;
    if (isSimulated) System().RaiseAlarm(kSimulatorAlarm);
    return;
  }
  secondsLeft = kBetweenNotices;
  if (tKeyServer::TakeUserActivity()) {
    noticesToScene = kNoticesAfterKey;
    wasUsed = true;
  } else if (--noticesToScene > 0) {
    System().RaiseAlarm(kDemoModeAlarm);
  } else if (std::exchange(wasUsed, false)) {
    DemoMode().Begin();
  } else {
    noticesToScene = kNoticesForScene;
    ShowScene();
  }
}

void tDemoTour::ShowScene() {
  const auto scenes = Scenes();
  // Without its pages those of the scene before would stay, under the wrong caption.
  for (std::size_t i = 0; i < scenes.size() && !HasPagesOf(scenes[scene]); ++i) {
    scene = (scene + 1) % scenes.size();
  }
  const tScene& now = scenes[scene];
  scene = (scene + 1) % scenes.size();
  const bool hasMaps = HasDemoMaps();
  if (hasMaps) ChooseMaps(now.mapSource);
  AimMaps(now, hasMaps);
  tGroupManagerProxy().SelectModeGroup(now.pages);
  System().RaiseAlarm(kDemoModeAlarm, hasMaps ? "\n" + Tr(now.caption) : tString());
}
