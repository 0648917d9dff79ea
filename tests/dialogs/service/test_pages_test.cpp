// The switches of the pages with which the factory tries the hardware.

#include "dialogs/service/workshop.h"
#include "graphics/graphics.h"
#include "nav/serial/serial_settings.h"
#include "sonar/presets.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sounds.h"

namespace {

using bench::Press;

class TestPages : public tWorkshop {
 protected:
  static void Open(const tWindowKey& key) {
    bench::Run([&] { Shell().OpenWindow(key); });
    bench::Wait(100);
  }
  static int Read(int (*setting)()) {
    int value = 0;
    bench::Run([&] { value = setting(); });
    return value;
  }
  static int Brightness() { return tGraphics::GetScreenOptions().brightness; }
};

TEST_F(TestPages, EachSwitchWorksItsPartAndGoesBack) {
  Open(kHardwareTestPage);
  Press("DOWN*3 LEFT*3 UP ENT");
  EXPECT_EQ(Read(Brightness), 0);
  Press("UP ENT");
  EXPECT_EQ(Read(Brightness), 7);
  Press("DOWN RIGHT*3");

  const struct {
    const char* way;
    int (*setting)();
  } switches[] = {
      {"DOWN", []() -> int { return kAudioSettings.Load().keySounds; }},
      {"DOWN*2", []() -> int { return kSerialPortSettings.Load().port1.nmeaOut; }},
      {"DOWN", []() -> int { return kBeaconSettings.Load().outputSentenceMask != 0; }},
      {"DOWN*2", []() -> int { return LoadOfPreset(kSonarRange).sonarOn; }},
      {"DOWN", []() -> int { return LoadOfPreset(kSonarFeatures).shows50kHz; }},
      {"DOWN", []() -> int { return LoadOfPreset(kSonarFeatures).shows50kHz; }},
  };
  for (const auto& each : switches) {
    SCOPED_TRACE(&each - switches);
    Press(each.way);
    Press("ENT");
    const int first = Read(each.setting);
    Press("ENT");
    EXPECT_NE(Read(each.setting), first);
  }
}

TEST_F(TestPages, TheVolumeGoesInStepsAndTheLightIsFullAfterwards) {
  const auto volume = [] { return kAudioSettings.Load().volume; };
  Open(kBacklightAudioTestDialog);
  Press("LEFT*11 RIGHT*10");
  EXPECT_EQ(Read(volume), 1020);
  Press("RIGHT*2");
  EXPECT_EQ(Read(volume), 1024);
  Press("ENT");
  EXPECT_FALSE(tGraphics::GetDisplayPower());
  Press("EXIT");
  EXPECT_TRUE(tGraphics::GetDisplayPower());
  EXPECT_EQ(Read(Brightness), 10);
}

}  // namespace
