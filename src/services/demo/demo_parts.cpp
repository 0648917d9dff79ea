#include "services/demo/demo_parts.h"

#include <algorithm>
#include <utility>

#include "services/demo/demo_mode.h"
#include "services/sensors/sonar_control.h"
#include "storage/file_type.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/radar_picture.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/sonar_chart.h"

namespace {

/** The file stays chosen for the user. */
template <class T>
void StopPlaying(const tSettingsRecord<T>& simulator) {
  T settings = simulator.Load();
  settings.on = false;
  simulator.Save(settings);
}

// ---- sonar

constexpr int kLessSensitivity = 2;
bool isLessSensitive = false;

bool IsDemoChart(const tFileInfo& file, bool isIce) {
  constexpr int kTypes[] = {kSonarLogFile, kDemoSonarChartFile, kIceDemoSonarChartFile};
  tString name = file.name;
  name.ToLower();
  return std::ranges::count(kTypes, file.fileType) > 0 &&
         name == tString(isIce ? "ice demo sonar chart.blg" : "demo sonar chart.blg");
}

bool PlayChart(const tFileInfo& file, bool isIce) {
  if (!IsDemoChart(file, isIce)) return false;
  kSonarSimulator.Save({{.on = true, .file = file.fileId, .movesBoat = true}});
  if (!std::exchange(isLessSensitive, true)) SonarControl().ChangeSensitivity(-kLessSensitivity);
  tSonarRange range = LoadOfPreset(kSonarRange);
  range.lowerLimit = tSonarRange::kPingPart * (isIce ? 30 : 60);
  range.autoRange = false;
  range.pingSpeed = 0.5;
  SaveOfPreset(kSonarRange, range);
  return true;
}

void StopChart() {
  StopPlaying(kSonarSimulator);
  SaveOfPreset(kSonarRange, kSonarRange.defaults());
  if (std::exchange(isLessSensitive, false)) SonarControl().ChangeSensitivity(kLessSensitivity);
}

// ---- radar

bool PlayRadar(const tFileInfo& file, bool) {
  if (file.fileType != kDemoRadarLogFile) return false;
  kRadarSimulator.Save({{.on = true, .file = file.fileId, .movesBoat = false}});
  tRadarRange range = kRadarRange.Load();
  range.nauticalMiles = 1;
  kRadarRange.Save(range);
  return true;
}

// ---- maps

bool ShowUsualMaps(const tFileInfo& file, bool) {
  if (file.fileType != kDemoMapFile) return false;
  for (int window = 0; window < kMapWindows; ++window) {
    tMapData data = kMapData.Load(window);
    data.source = 0;
    data.chart = {};
    kMapData.Save(data, window);
  }
  return true;
}

void ResetMaps() {
  for (int window = 0; window < kMapWindows; ++window) {
    kMapData.Save(kMapData.defaults(), window);
    kMapViewState.Save(kMapViewState.defaults(), window);
  }
}

}  // namespace

void AddDemoParts(tDemoMode& demo) {
  // All settings are as new when the demo begins.
  demo.Add({.begin = [] { isLessSensitive = false; },
            .show = PlayChart,
            .followsCards = true,
            .end = StopChart});
  demo.Add({.show = PlayRadar, .followsCards = true, .end = [] { StopPlaying(kRadarSimulator); }});
  demo.Add({.show = ShowUsualMaps, .end = ResetMaps});
}
