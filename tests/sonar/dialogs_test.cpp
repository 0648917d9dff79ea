#include <gmock/gmock.h>

#include <cmath>

#include "bench/window_bench.h"
#include "kernel/start.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/page_settings.h"
#include "sonar/pages/depth_scale.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/water_sensors.h"

namespace {

using testing::ElementsAre;

/** Before any test has asked what model this is. */
struct tDualModel : testing::Environment {
  void SetUp() override { SetProgramPath("Mareva-10D"); }
};
const auto* const kModel = testing::AddGlobalTestEnvironment(new tDualModel);

class SonarDialogs : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    AddSonarAlarmsDialog();
    AddChartLimitsDialog();
    AddDepthRangeDialog();
    AddLevelPopups();
    AddSonarFeaturesDialog();
    AddTransducerDialog();
  }

  SonarDialogs() {
    tDataStorageProxy::SetStore(nullptr);
    Sonar().ReloadSettings();
    Sonar().ProcessPing({}, tKnownOfPing{.depth = {40, true}});
  }

  /** Gives it the focus. */
  template <class T = tControl>
  T& Find(const tString& label, tControlKind kind = tControlKind::CheckBox) {
    for (int id = 0; id < 30; ++id) {
      tControl* control = bench.Top()->FindControl(id);
      if (!control || control->GetLabel() != label || control->GetKind() != kind) continue;
      bench.Top()->SetFocus(id);
      return static_cast<T&>(*control);
    }
    throw std::runtime_error("no " + label.ToUtf8());
  }

  void EnterLimits(int upper, int lower) {
    bench.OpenByKey(kChartLimitsDialog);
    Find<tNumberEntry>("Upper Limit", tControlKind::NumberEntry).SetValue(upper);
    Find<tNumberEntry>("Lower Limit", tControlKind::NumberEntry).SetValue(lower);
    bench.Press("EXIT");
  }

  tWindowBench bench;
};

TEST_F(SonarDialogs, AlarmDepthsStayUnlessTheUserChangesThem) {
  kUnitSettings.Save({.depth = tDepthUnit::Meters});
  kSonarAlarmSettings.Save({.shallowDepth = 1, .deepDepth = 100});
  bench.OpenByKey(kSonarAlarmsDialog);
  bench.Press("EXIT");
  EXPECT_EQ(kSonarAlarmSettings.Load().shallowDepth, 1) << "shown as 0 m";
  bench.OpenByKey(kSonarAlarmsDialog);
  bench.Top()->Control<tNumberEntry>(5).SetValue(20);
  bench.Press("EXIT");
  EXPECT_EQ(kSonarAlarmSettings.Load().shallowDepth, 1);
  EXPECT_NEAR(kSonarAlarmSettings.Load().deepDepth, 65.6, 0.1);
}

TEST_F(SonarDialogs, AShallowAlarmIsAtLeastOneOfTheUnit) {
  kUnitSettings.Save({.depth = tDepthUnit::Meters});
  kSonarAlarmSettings.Save({.shallowDepth = 1});
  bench.OpenByKey(kSonarAlarmsDialog);
  bench.Press("ENT");
  EXPECT_EQ(bench.Windows(), 2) << "nobody measures the depth that it is to watch";
  bench.Press("EXIT*2");
  EXPECT_TRUE(kSonarAlarmSettings.Load().shallowOn);
  EXPECT_NEAR(kSonarAlarmSettings.Load().shallowDepth, 3.28, 0.01);

  bench.OpenByKey(kSonarAlarmsDialog);
  bench.Top()->Edit(4);
  bench.Press("RIGHT*3 DOWN ENT EXIT");  // 0 m
  EXPECT_NEAR(kSonarAlarmSettings.Load().shallowDepth, 3.28, 0.01);
}

TEST_F(SonarDialogs, AShallowAlarmNeverComesLaterThanItSays) {
  kUnitSettings.Save({.depth = tDepthUnit::Meters});
  constexpr float kFiveMetres = 5 / 0.3048F;
  const struct {
    float feet;
    int shown;
  } cases[] = {{15, 4}, {kFiveMetres, 5}, {9000, 2743}};
  for (const auto& c : cases) {
    kSonarAlarmSettings.Save({.shallowDepth = c.feet});
    bench.OpenByKey(kSonarAlarmsDialog);
    EXPECT_EQ(bench.Top()->Control<tNumberEntry>(4).GetValue(), c.shown);
    bench.Press("EXIT");
    EXPECT_EQ(kSonarAlarmSettings.Load().shallowDepth, c.feet);
  }
}

TEST_F(SonarDialogs, DamagedRecordsAreMended) {
  SaveOfPreset(kSonarRange,
               {.chartSpeed = 9, .upperLimit = 54000, .lowerLimit = 20, .pingSpeed = NAN});
  SaveOfPreset(kSonarFilters200kHz, {.noiseRejection = -1, .surfaceClarity = 4});
  SaveOfPreset(kSonarChartModes, {{static_cast<tChartMode>(9)}});
  kSonarLogSettings.Save({.blockSize = 0, .limit = 0});
  kSonarChartViewState.Save({.zoomLevel = 3, .zoomOffset = {7, -7, 7000}});

  const tSonarSettings now = tSonarSettings::Load();
  EXPECT_EQ(now.range.PingsPerColumn(), 1);
  EXPECT_EQ(now.range.pingSpeed, 0);
  EXPECT_EQ(now.range.lowerLimit, 10000);
  EXPECT_EQ(now.range.upperLimit, 9995);
  EXPECT_EQ(now.filters[k200kHz].noiseRejection, 0);
  EXPECT_EQ(now.filters[k200kHz].surfaceClarity, 3);
  EXPECT_EQ(now.chartModes.modes[0], tChartMode::WhiteBackground);
  EXPECT_EQ(now.log.blockSize, 2450);
  EXPECT_EQ(now.log.limit, 60000);
  EXPECT_EQ(kSonarChartViewState.Load().zoomLevel, 2);
  EXPECT_THAT(kSonarChartViewState.Load().zoomOffset, ElementsAre(0, 0, 1626));
}

TEST_F(SonarDialogs, FishNeedAnAutomaticChart) {
  const struct {
    const char* box;
    std::array<bool, 4> on;
  } steps[] = {{"Chart Manual Mode", {0, 0, 0, 0}},
               {"Fish Depths", {1, 1, 1, 1}},
               {"Fish Symbols", {1, 1, 0, 0}},
               {"Fish Symbols", {1, 1, 1, 0}},
               {"Auto Depth Range", {1, 0, 0, 0}}};
  bench.OpenByKey(kSonarFeaturesDialog);
  for (auto& step : steps) {
    Find(step.box);
    bench.Press("ENT");
    const tSonarSettings now = tSonarSettings::Load();
    EXPECT_EQ((std::array{now.features.automaticChart, now.range.autoRange,
                          now.features.fishSymbols, now.features.fishDepths}),
              step.on)
        << step.box;
    EXPECT_EQ(Find<tCheckBox>("Auto Depth Range").IsChecked(), now.range.autoRange);
  }
}

TEST_F(SonarDialogs, EachPresetAndFrequencyHasItsOwnSettings) {
  bench.OpenByKey(kSonarFeaturesDialog);
  bench.Press("ENT DOWN*2 ENT");
  Find("50 kHz", tControlKind::RadioButton);
  bench.Press("ENT");
  Find("Noise Rejection", tControlKind::DropDownList);
  bench.Press("ENT DOWN ENT");
  EXPECT_EQ(Find<tDropDownList>("Sonar Chart Mode", tControlKind::DropDownList).GetCount(), 7);
  bench.Press("ENT DOWN*3 ENT");
  EXPECT_EQ(kSonarFilters50kHz.Load(2).noiseRejection, 2);
  EXPECT_EQ(kSonarFilters200kHz.Load(2).noiseRejection, 1);
  EXPECT_EQ(kSonarChartModes.Load(2).modes[kChartDisplay], tChartMode::BottomTracking);
  EXPECT_EQ(kSonarChartModes.Load(0).modes[kChartDisplay], tChartMode::WhiteBackground);

  Find("Reset Preset", tControlKind::PushButton);
  bench.Press("ENT");
  EXPECT_EQ(kSonarFilters50kHz.Load(2).noiseRejection, 1);
  EXPECT_FALSE(kSonarFeatures.Load(2).shows50kHz);
}

TEST_F(SonarDialogs, DepthRangeOffersWhatSuitsTheBottom) {
  SaveOfPreset(kSonarRange, {.lowerLimit = RequestedLowerLimit(0, 25)});
  auto& list = bench.OpenByKey(kDepthRangeDialog)->Control<tListBox>(0);
  std::vector<int> offered;
  for (int row = 0; row < list.GetCount(); ++row) {
    if (list.IsItemEnabled(row)) offered.push_back(list.GetItemTag(row));
  }
  EXPECT_THAT(offered, ElementsAre(25, 60, 100));
  bench.Press("DOWN*3 EXIT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_FLOAT_EQ(LoadOfPreset(kSonarRange).lowerLimit, RequestedLowerLimit(0, 60));
}

TEST_F(SonarDialogs, LimitsMustLieApartAndWithinReach) {
  EnterLimits(10, 12);
  bench.Press("ENT");  // change
  EXPECT_EQ(bench.Windows(), 1);
  bench.Press("EXIT RIGHT ENT");  // cancel
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(LoadOfPreset(kSonarRange).upperLimit, 0);

  EnterLimits(0, 50);
  EXPECT_TRUE(LoadOfPreset(kSonarRange).autoRange);

  kSonarCalibration.Save({.keelOffset = -3});
  EnterLimits(20, 60);
  EXPECT_FLOAT_EQ(LoadOfPreset(kSonarRange).upperLimit, 23) << "as the chart's scale counts";
  EXPECT_NEAR(tDepthScale::Of(LoadOfPreset(kSonarRange)).Bottom(), 60, 0.01);
  kSonarCalibration.Save({});

  kUnitSettings.Save({.depth = tDepthUnit::Fathoms});
  EnterLimits(9000, 9500);
  const tSonarRange range = LoadOfPreset(kSonarRange);
  EXPECT_FALSE(range.autoRange);
  EXPECT_EQ(range.upperLimit, 9990);
  EXPECT_NEAR(range.lowerLimit, 9996.6, 0.1);
}

TEST_F(SonarDialogs, LevelsApplyAtOnceToTheFrequencyThatWasAskedFor) {
  bench.OpenByKey(kPingSpeedDialog);
  bench.Press("UP");
  EXPECT_EQ(LoadOfPreset(kSonarRange).pingSpeed, 0.5);
  bench.Press("EXIT");

  tDataStorageProxy()->SetGroup(kSonarMode, GroupOf(tPages::TwoFrequencies), {});
  tDataStorageProxy()->SetCurrentMode(kSonarMode);
  tDataStorageProxy()->SetModeCurrentGroup(kSonarMode, GroupOf(tPages::TwoFrequencies));
  bench.OpenByKey(kColorlineDialog);
  bench.Press("LEFT ENT DOWN*3 EXIT");
  EXPECT_EQ(LoadOfPreset(kSonarGrayline50kHz).levels[kChartDisplay], 32);
  EXPECT_EQ(LoadOfPreset(kSonarGrayline200kHz).levels[kChartDisplay], 35);
  bench.OpenByKey(kSensitivityDialog);
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
}

TEST_F(SonarDialogs, TheZoneStaysOnTheChart) {
  kSonarAlarmSettings.Save({.zoneTop = 20, .zoneBottom = 200});
  bench.OpenByKey(kSonarAlarmsDialog);
  Find("Adjust Zone", tControlKind::PushButton);
  bench.Press("ENT");
  EXPECT_TRUE(kSonarChartDataShown.Load().zoneAlarmAdjusting);
  bench.Press("RIGHT");
  EXPECT_EQ(kSonarAlarmSettings.Load().zoneBottom, 200) << "a look moves nothing";
  bench.Press("UP");
  bench.Hold("DOWN", 40);
  EXPECT_EQ(bench.beeps, 1);
  bench.Press("EXIT EXIT");
  EXPECT_NEAR(kSonarAlarmSettings.Load().zoneBottom, 100, 0.01);
  EXPECT_EQ(kSonarAlarmSettings.Load().zoneTop, 20);
  EXPECT_FALSE(kSonarChartDataShown.Load().zoneAlarmAdjusting);
}

TEST_F(SonarDialogs, HighPowerIsAskedForAndADetectedTransducerOnlyReported) {
  bench.OpenByKey(kTransducerTypeDialog);
  bench.Press("DOWN ENT DOWN*2 ENT ENT");
  EXPECT_EQ(kTransducerType.Load(), (tSonarChannelMode{tSonarChannelMode::Only50kHz, false}));
  bench.Press("ENT LEFT ENT EXIT");
  EXPECT_TRUE(kTransducerType.Load().highPower);
  Sonar().ReloadSettings();
  EXPECT_TRUE(LoadOfPreset(kSonarFeatures).shows50kHz);

  kDetectedTransducer.Save({tSonarChannelMode::Only200kHz});
  bench.OpenByKey(kTransducerTypeDialog);
  EXPECT_EQ(bench.Top()->GetTitle(), "Transducer AutoDetect");
  bench.Press("ENT");
  EXPECT_EQ(bench.Windows(), 0);
}

}  // namespace
