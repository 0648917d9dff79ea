#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "ui/shell/shell_bench.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_factory.h"

using namespace shell_bench;

namespace {

void Open(std::initializer_list<tWindowKey> keys) {
  Do([&](auto& shell) {
    for (const tWindowKey& key : keys) shell.OpenWindow(key);
  });
}

TEST(Popups, AlarmsStayOnTop) {
  Begin();
  Open({Dialog(5001), kAlarm, Dialog(5002)});
  EXPECT_EQ(Picture(), "10:44 5001:44 5002:44 0:42");
  Open({kAlarm});
  EXPECT_EQ(Picture(), "10:44 5001:44 5002:44 0:42")
      << "the next alarm takes the place of the first";
  Do([](auto& shell) { shell.CloseWindow(kAlarm); });
  EXPECT_EQ(Picture(), "10:44 5001:44 5002:42");
}

TEST(Popups, SomeDialogsOpenOnlyOnce) {
  Begin();
  Open({Dialog(5), Dialog(5), Dialog(5001), Dialog(5001)});
  EXPECT_EQ(Picture(), "10:44 5:44 5001:44 5001:42");
}

TEST(Popups, FifteenAtMostButAlwaysTheNextAlarm) {
  Begin();
  Open({kAlarm});
  for (int i = 0; i < 20; ++i) Open({Dialog(5001)});
  EXPECT_EQ(ShownGroup().popups, 15);
  EXPECT_EQ(ShownGroup().front, kAlarm);
  Pictures();
  Open({{kAlarmWindow, 7}});
  EXPECT_EQ(ShownGroup().popups, 15);
  EXPECT_EQ(ShownGroup().front.id, 7);
}

TEST(Popups, OneThatCannotBeMadeLeavesTheOthers) {
  Begin();
  AddWindow({kAlarmWindow, 9}, [](const tWindowOrder&) -> tRef<tWindow> { return nullptr; });
  Open({Dialog(5001), kAlarm, {kAlarmWindow, 9}});
  EXPECT_EQ(Picture(), "10:44 5001:44 0:42");
}

TEST(Popups, OpaqueOneHidesWhatLiesUnderIt) {
  Begin();
  Open({Dialog(5001), Dialog(5900), Dialog(5002)});
  EXPECT_EQ(Picture(), "10:49 5900:44 5002:42");
}

TEST(Popups, PageUnderSteeringStaysInFront) {
  Begin();
  Open({kSteering});
  EXPECT_EQ(Picture(), "10:42 0:42");
}

TEST(Popups, InactiveOnesLetTheUserWorkOnThePage) {
  Begin();
  Open({Dialog(5001)});
  Do([](auto& shell) { shell.SetPopupsInputEnabled(false); });
  EXPECT_EQ(Picture(), "10:42");
  Press(tDeviceKey::Enter);
  EXPECT_EQ(Keys(), "10:9 10:10");
  Do([](auto& shell) { shell.SetPopupsInputEnabled(true); });
  EXPECT_EQ(Picture(), "10:44 5001:42");
}

/** A service opens and closes boxes while the user works and pictures are made. */
TEST(Popups, OpenFromAnyTask) {
  Begin();
  for (int round = 0; round < 50; ++round) {
    Do([](auto& shell) {
      const auto page = MakeRef<tWindow>(tWindowOrder{.key = Dialog(5003)});
      ASSERT_TRUE(::OpenPopup(page));
      shell.RequestRedraw(tRedraw::Now);
      page->CloseLocked();
    });
    Press(tDeviceKey::Left);
  }
  EXPECT_EQ(ShownGroup().popups, 0);
}

TEST(Redraw, ManyWishesCostOnePicture) {
  Begin();
  Pictures();
  Do([](auto& shell) {
    for (int i = 0; i < 100; ++i) shell.RequestRedraw(tRedraw::Now);
  });
  EXPECT_LE(Pictures(), 1);
}

TEST(Redraw, LazyWishesWaitForTheNextPicture) {
  Begin();
  bench::Wait(1000);
  Pictures();
  Do([](auto& shell) { shell.RequestRedraw(tRedraw::Lazy); });
  EXPECT_EQ(Pictures(), 0);
  bench::Wait(205);
  EXPECT_EQ(Pictures(), 1);
}

TEST(Redraw, PageThatDoesNotChangeIsDrawnOnceASecond) {
  Begin();
  bench::Wait(1000);
  Pictures();
  bench::Wait(10000);
  EXPECT_LE(Pictures(), 10);
}

}  // namespace
