#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "graphics/graphics.h"
#include "ui/shell/shell_bench.h"

using namespace shell_bench;
using enum tDeviceKey;

namespace {

void HoldFor(tDeviceKey key, int ms) {
  Hold(key);
  bench::Wait(ms);
  LetGo(key);
}

TEST(KeyRouting, MakesPairsOfEvents) {
  Begin();
  for (const tDeviceKey key : {Up, Down, Left, Right, Enter, Exit, Waypoint, Pages, Menu}) {
    Press(key);
  }
  EXPECT_EQ(Keys(),
            "10:1 10:2 10:3 10:4 10:5 10:6 10:7 10:8 10:9 10:10 10:11 10:12 10:13 10:14 "
            "10:15 10:16 10:17 10:18");
}

TEST(KeyRouting, WaitsForTheOtherZoomKey) {
  Begin();
  Hold(ZoomIn);
  EXPECT_EQ(Keys(), "") << "the other may still come";
  LetGo(ZoomIn);
  EXPECT_EQ(Keys(), "10:21 10:22");

  Hold(ZoomOut);
  bench::Wait(310);
  EXPECT_EQ(Keys(), "10:23");
  LetGo(ZoomOut);
  EXPECT_EQ(Keys(), "10:23 10:24");

  Hold(ZoomIn);
  Hold(ZoomOut);
  EXPECT_EQ(Keys(), "10:25");
  LetGo(ZoomIn);
  EXPECT_EQ(Keys(), "");
  LetGo(ZoomOut);
  EXPECT_EQ(Keys(), "10:26");
}

TEST(KeyRouting, SecondKeyOnlyComesUp) {
  Begin();
  Hold(Enter);
  Press(Left);
  LetGo(Enter);
  EXPECT_EQ(Keys(), "10:9 10:6 10:10");
}

TEST(KeyRouting, RepeatsWhatTheWindowWants) {
  Begin();
  HoldFor(Down, 1000);  // 500 ms, then every 200
  EXPECT_EQ(Keys(), "10:3 10:3 10:3 10:3 10:4");
  HoldFor(Enter, 1000);
  EXPECT_EQ(Keys(), "10:9 10:10");
}

TEST(KeyRouting, RepeatGoesOnInTheWindowThatOpened) {
  Begin();
  Hold(Down);
  Do([](auto& shell) { shell.OpenWindow(Dialog(5001)); });
  bench::Wait(700);
  LetGo(Down);
  EXPECT_EQ(Keys(), "10:3 5001:3 5001:3 5001:4");
}

/** A menu closes as ENT goes down; the map under it would act as it comes up. */
TEST(KeyRouting, KeyThatClosedAPopupIsNotThePages) {
  Begin();
  Do([](auto& shell) { shell.OpenWindow(Dialog(5001)); });
  Hold(Enter);
  Do([](auto& shell) { shell.CloseWindow(Dialog(5001)); });
  LetGo(Enter);
  EXPECT_EQ(Keys(), "5001:9");
  Press(Enter);
  EXPECT_EQ(Keys(), "10:9 10:10");
}

TEST(KeyRouting, PopupsTakeTheirKeys) {
  struct {
    tWindowKey top;
    const char* ent;
    const char* arrow;
    const char* exit;
    const char* menu;
  } const cases[] = {
      {Dialog(5002), "5002:9 5002:10", "5002:5 5002:6", "5002:11 5002:12", "5002:17 5002:18"},
      {kAlarm, "0:9 0:10", "5001:5 5001:6", "0:11 0:12", "5001:17 5001:18"},
      {kSteering, "10:9 10:10", "0:5 0:6", "0:11 0:12", "10:17 10:18"},
  };
  for (const auto& c : cases) {
    Begin();
    Do([&](auto& shell) {
      shell.OpenWindow(Dialog(5001));
      shell.OpenWindow(c.top);
    });
    Press(Enter);
    EXPECT_EQ(Keys(), c.ent);
    Press(Left);
    EXPECT_EQ(Keys(), c.arrow);
    Press(Exit);
    EXPECT_EQ(Keys(), c.exit);
    Press(Menu);
    EXPECT_EQ(Keys(), c.menu);
  }
}

TEST(KeyRouting, ShortPowerPressStepsTheLight) {
  Begin();
  tScreenOptions options = tGraphics::GetScreenOptions();
  options.brightness = 10;
  tGraphics::SetScreenOptions(options);
  for (const int brightness : {5, 0, 10}) {
    Press(Power);
    EXPECT_EQ(tGraphics::GetScreenOptions().brightness, brightness);
  }
}

TEST(KeyRouting, WindowExplainsItselfWhenNoKeyComes) {
  Begin();
  Press(Left);
  bench::Wait(2900);
  EXPECT_EQ(Picture(), "10:42");
  bench::Wait(200);
  EXPECT_EQ(Picture(), "10:45");
  Hold(Left);
  EXPECT_EQ(Picture(), "10:42");
  LetGo(Left);
}

}  // namespace
