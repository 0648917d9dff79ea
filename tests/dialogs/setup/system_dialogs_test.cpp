#include "dialogs/setup/system_dialogs.h"

#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "core/unit_settings.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sounds.h"

namespace {

class SystemDialogs : public testing::Test {
 protected:
  SystemDialogs() {
    SetSettingsStore(nullptr);
    if (!HasWindow(kScreenDialog)) AddSystemDialogs();
  }
  tWindow& Open(int id) { return *bench.OpenByKey({kDialogWindow, id}); }

  tWindowBench bench;
};

TEST_F(SystemDialogs, ScreenChangesApplyAtOnce) {
  tWindow& screen = Open(5);
  bench.Press("LEFT*2 DOWN LEFT");
  EXPECT_EQ(tGraphics::GetScreenOptions().contrast, 3);
  EXPECT_EQ(tGraphics::GetScreenOptions().brightness, 9);
  bench.Press("LEFT*9");
  EXPECT_EQ(bench.beeps, 0);
  bench.Press("LEFT ENT");
  EXPECT_EQ(bench.beeps, 2) << "at the end, and with nothing to accept";

  EXPECT_EQ(screen.Control<tDropDownList>(2).GetCount(), 3) << "no colours of the user's own";
  bench.Press("DOWN ENT DOWN*2");
  EXPECT_EQ(tGraphics::GetScreenOptions().displayMode, 0) << "still choosing";
  bench.Press("ENT");
  EXPECT_EQ(tGraphics::GetScreenOptions().displayMode, 2);
  bench.Press("EXIT");
  EXPECT_EQ(bench.Windows(), 0);
  EXPECT_EQ(tGraphics::GetScreenOptions().displayMode, 2);
}

TEST_F(SystemDialogs, SoundsHoldWhatTheUserChanges) {
  Open(6);
  bench.Press("ENT DOWN DOWN LEFT DOWN ENT DOWN ENT EXIT");
  const tAudioSettings audio = kAudioSettings.Load();
  EXPECT_FALSE(audio.keySounds);
  EXPECT_TRUE(audio.alarmSounds);
  EXPECT_EQ(audio.volume, 896);
  EXPECT_EQ(audio.style, tAlarmStyle::SoundEffects);
}

TEST_F(SystemDialogs, TransparencyIsShownInPercent) {
  tScreenOptions options;
  options.transparency = 32;
  tGraphics::SetScreenOptions(options);
  tWindow& bar = Open(28);
  EXPECT_EQ(bar.Control(2).GetLabel(), "50%");
  bench.Press("UP*60");
  EXPECT_EQ(bar.Control(2).GetLabel(), "100%");
  EXPECT_EQ(tGraphics::GetScreenOptions().transparency, 64);
  bench.Press("ENT");
  EXPECT_EQ(bench.Windows(), 0);
}

TEST_F(SystemDialogs, UnitsApplyTogetherOnClosing) {
  Open(66);
  bench.Press("ENT DOWN*2 ENT RIGHT ENT DOWN ENT");
  EXPECT_EQ(kUnitSettings.Load().distance, tDistanceUnit::Statute);
  bench.Press("EXIT");
  const tUnitSettings units = kUnitSettings.Load();
  EXPECT_EQ(units.distance, tDistanceUnit::Metric);
  EXPECT_EQ(units.altitude, tAltitudeUnit::Meters);
  EXPECT_EQ(units.metric, 1);
  EXPECT_EQ(units.depth, tDepthUnit::Fathoms);
  EXPECT_EQ(units.pressure, tPressureUnit::Psi) << "left alone";
}

TEST_F(SystemDialogs, LanguageIsTakenOnClosing) {
  const struct {
    tLanguage before;
    const char* keys;
    tLanguage after;
  } cases[] = {
      {tLanguage::NotSet, "EXIT", tLanguage::English},
      {tLanguage::NotSet, "DOWN*2 ENT", tLanguage::German},
      {tLanguage::Russian, "EXIT", tLanguage::Russian},
      {tLanguage::Russian, "DOWN ENT", tLanguage::Dutch},
      {tLanguage::Czech, "EXIT", tLanguage::Czech},  // not in the list
  };
  for (const auto& [before, keys, after] : cases) {
    kLanguageSetting.Save({before});
    Open(12);
    bench.Press(keys);
    EXPECT_EQ(bench.Windows(), 0) << keys;
    EXPECT_EQ(kLanguageSetting.Load().language, after) << keys;
  }

  kLanguageSetting.Save({tLanguage::NotSet});
  Open(12).SendCode(kUnitGoesOff);
  EXPECT_EQ(kLanguageSetting.Load().language, tLanguage::NotSet) << "nobody has answered";
}

}  // namespace
