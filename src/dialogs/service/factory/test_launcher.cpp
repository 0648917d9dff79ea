#include "dialogs/service/factory/test_launcher.h"

#include "core/unit_settings.h"
#include "dialogs/service/factory/test_screens.h"
#include "kernel/host/device_model.h"
#include "sonar/presets.h"
#include "sonar/sonar_settings.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sounds.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr tWindowKey kCycle[] = {
    kLcdTestDialog,        kKeyTestDialog, kBacklightAudioTestDialog, kSonarTestDialog,
    kSerialPortTestDialog, kCanTestDialog, kEthernetTestDialog,       kCardTestDialog};

bool ModelHas(const tWindowKey& test) {
  if (test == kSonarTestDialog) return ModelHasSonar();
  return test != kCanTestDialog || GetModelGpsOption() != tGpsOption::BuiltIn;
}

/** What the bench's limits are written for. */
void SetUpForBench() {
  SaveOfPreset(kSonarRange, {.sonarOn = false, .lowerLimit = 60, .autoRange = false});
  kSonarTestOptions.Save({});
  ChangeOfPreset(kSonarFeatures, [](tSonarFeatures& features) {
    features.automaticChart = features.shows50kHz = false;
    features.fishSymbols = features.fishDepths = false;
  });
  kSonarCalibration.Save({});
  ChangeOfPreset(kSonarChartModes, [](tSonarChartModes& chart) {
    chart.modes[kChartDisplay] = tChartMode::WhiteBackground;
  });
  kAudioSettings.Save({});
  kUnitSettings.Save({});
}

}  // namespace

void tTestModeLauncher::Open() {
  SetUpForBench();
  RunNextTest();
}

void tTestModeLauncher::RunNextTest() {
  tWindowKey test;
  do {
    test = kCycle[step++ % std::size(kCycle)];
  } while (!ModelHas(test));
  // Looking for cards makes noise that the sonar would hear.
  tFlashProxy().SetMediaCheckSuspended(test == kSonarTestDialog);
  const tWindowHandle screen = MakeWindow({.key = test, .container = tRef<tWindow>(this)});
  if (screen) Shell().OpenPopup(screen);
}

void AddTestLauncher() { AddWindow<tTestModeLauncher>(kFactoryTestPage); }
