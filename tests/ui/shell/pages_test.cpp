#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "graphics/graphics.h"
#include "kernel/start.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/mode_server.h"
#include "ui/shell/shell_bench.h"
#include "ui/shell/small_system.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/page_names.h"
#include "ui/toolkit/window.h"
#include "userdata/data_storage_proxy.h"

using namespace shell_bench;
using enum tDeviceKey;

namespace {

TEST(Pages, SelectedOneHasTheKeysAndIsRemembered) {
  Begin(3, 1);
  EXPECT_EQ(Picture(), "12:41 13:41 14:41 11:42");
  Do([](auto& shell) { shell.SelectNextWindow(); });
  Press(Enter);
  EXPECT_EQ(Keys(), "12:9 12:10");
  Begin(3, 0);
  Begin(3, 1);
  EXPECT_EQ(ShownGroup().selectedPage, 1);
  Do([](auto& shell) {
    shell.SelectNextWindow();
    shell.SelectNextWindow();
  });
  EXPECT_EQ(ShownGroup().selectedPage, 0) << "the last page takes no keys";
}

TEST(Pages, GroupWithoutWindowsLeavesTheScreenAsItIs) {
  Begin(3, 0);
  Do([](auto& shell) { shell.SelectModeGroup(9, 9); });
  Press(Enter);
  EXPECT_EQ(Keys(), "10:9 10:10");
  EXPECT_EQ(tDataStorageProxy()->GetCurrentMode(), 3);
}

/** The user hid the features to which his page belonged. */
TEST(Pages, StartShowsAnotherWhenTheLastIsGone) {
  Begin(3, 1);
  tPageLayoutSettings layout = kPageLayoutSettings.Load();
  layout.gpsHidden = true;
  kPageLayoutSettings.Save(layout);
  tDataStorageProxy()->SetCurrentMode(9);
  Do([](auto& shell) { shell.Start(); });
  EXPECT_EQ(ShownGroup().mode, ModeServer().Modes().front().mode);
  EXPECT_EQ(ShownGroup().group, ModeServer().Modes().front().groups.front().group);
  const std::size_t offered = ModeServer().Modes().size();
  layout.gpsHidden = false;
  kPageLayoutSettings.Save(layout);
  Do([](auto& shell) { shell.Start(); });
  EXPECT_GT(ModeServer().Modes().size(), offered);
}

/** Groups are kept at once, the names of their modes only within a minute. Menus are groups, too. */
TEST(Pages, ListsAndMenusAreWholeAgainAfterAPowerCut) {
  Begin(3, 0);
  const std::size_t offered = ModeServer().Modes().size();
  for (int mode = 1; mode <= 7; ++mode) tDataStorageProxy()->SetMode(mode, {});
  tDataStorageProxy()->DeleteGroup(kMenusMode, kMainMenu);
  Do([](auto& shell) { shell.Start(); });
  EXPECT_GT(tDataStorageProxy()->GetGroupWindowCount(kMenusMode, kMainMenu), 10);
  EXPECT_EQ(ModeServer().Modes().size(), offered);
  EXPECT_GT(offered, 0u);
}

TEST(PagesSelector, PassesOverACurrentGroupThatIsHidden) {
  Begin(3, 0);
  ModeServer().ClearModes();
  ModeServer().AddMode(3, {.name = "Map"});
  ModeServer().AddGroup(3, 0, {.name = "Hidden", .hidden = true});
  ModeServer().AddGroup(3, 1, {.name = "Shown"});
  Do([](auto& shell) { shell.OpenWindow(Dialog(1)); });
  Press(Left);
  EXPECT_EQ(ShownGroup().group, 1);
  ModeServer().Load();
}

TEST(PagesSelector, EndsItsSearchWhenNothingIsShown) {
  Begin(3, 0);
  for (const tModeEntry& mode : std::vector(ModeServer().Modes())) {
    ModeServer().AddMode(mode.mode, {.name = mode.entry.name, .hidden = true});
  }
  Do([](auto& shell) { shell.OpenWindow(Dialog(1)); });
  Press(Right);
  Press(Down);
  EXPECT_EQ(ShownGroup().front, Dialog(1));
  ModeServer().Load();
}

TEST(PickPage, ArrowsGoAlongRowsAndColumns) {
  Begin(3, 1);
  Do([](auto& shell) { shell.BeginWindowSelectionAt({0, 0}); });
  EXPECT_EQ(Picture(), "12:41 13:41 14:41 11:47");
  bench::Wait(500);
  EXPECT_EQ(Picture(), "12:41 13:41 14:41 11:48");
  struct {
    tDeviceKey key;
    int page;
  } const moves[] = {{Right, 1}, {Right, 1}, {Down, 3}, {Left, 2}, {Up, 0}, {Left, 0}};
  for (const auto& move : moves) {
    Press(move.key);
    EXPECT_EQ(ShownGroup().selectedPage, move.page);
  }
  Press(Right);
  Press(Exit);
  EXPECT_EQ(ShownGroup().selectedPage, 0) << "as before";
  EXPECT_EQ(Keys(), "") << "the pages hear nothing of it";
}

TEST(PickPage, AsksForTheValueAtTheEnd) {
  Begin(3, 1);
  Do([](auto& shell) { shell.BeginWindowSelectionAt({400, 0}); });
  Press(Enter);
  EXPECT_EQ(ShownGroup().front, Dialog(30));
  EXPECT_EQ(ShownGroup().selectedPage, 1);
}

TEST(PickPage, WaitsForAKeyOfItsOwn) {
  Begin(3, 1);
  Hold(Enter);  // on the menu item that begins it
  Do([](auto& shell) { shell.BeginWindowSelectionAt({0, 0}); });
  LetGo(Enter);
  EXPECT_EQ(ShownGroup().popups, 0);
  Press(Right);
  Press(Enter);
  EXPECT_EQ(ShownGroup().front, Dialog(30));
  EXPECT_EQ(ShownGroup().selectedPage, 1);
}

TEST(PickPage, LeavesAnAlarmToBeAcknowledged) {
  Begin(3, 1);
  Do([](auto& shell) {
    shell.OpenWindow(kAlarm);
    shell.BeginWindowSelection();
  });
  EXPECT_EQ(ShownGroup().front, kAlarm);
  Do([](auto& shell) { shell.CloseWindow(kAlarm); });
  Press(Right);
  Press(Enter);
  EXPECT_EQ(ShownGroup().selectedPage, 1);
}

TEST(PickPage, NeedsNoArrowsForTheOnlyPage) {
  Begin(3, 0);
  Do([](auto& shell) { shell.BeginWindowSelection(); });
  Press(Left);
  EXPECT_EQ(Keys(), "10:5 10:6");
}

TEST(PickPage, ArrowsPickThoughTheySteerOtherwise) {
  Begin(3, 1);
  Do([](auto& shell) {
    shell.OpenWindow(kSteering);
    shell.BeginWindowSelection();
  });
  Press(Right);
  EXPECT_EQ(ShownGroup().selectedPage, 1);
  Press(Enter);
  Press(Right);
  EXPECT_EQ(Keys(), "0:7 0:8");
}

TEST(SplitPages, EdgeMovesWithBothNeighbours) {
  Begin(3, 1);
  const tDataStorageProxy store;
  Do([](auto& shell) {
    // The page itself would ask for it when an arrow comes.
    tWindowOrder order;
    order.place = {0, 0, 399, 299};
    shell.MoveSplit(*MakeRef<tWindow>(order), 5, 0);
  });
  EXPECT_EQ(store->GetGroupWindow(3, 1, 0)->size.x, 405);
  EXPECT_EQ(store->GetGroupWindow(3, 1, 1)->position.x, 405);
  EXPECT_EQ(store->GetGroupWindow(3, 1, 1)->size.x, 395);
  EXPECT_EQ(store->GetGroupWindow(3, 1, 2)->size.x, 405);
}

TEST(Language, ChangesOnceAndIsKept) {
  Begin();
  Do([](auto& shell) { shell.SetLanguage(tLanguage::German); });
  EXPECT_EQ(gLanguage, tLanguage::German);
  EXPECT_EQ(kLanguageSetting.Load().language, tLanguage::German);
  Do([](auto& shell) { shell.SetLanguage(tLanguage::English); });
  EXPECT_EQ(gLanguage, tLanguage::English);
}

TEST(Power, RadarAsksToHoldOn) {
  Begin();
  const int brightness = tGraphics::GetScreenOptions().brightness;
  ConnectRadar(true);
  Hold(Power);
  bench::Wait(1100);
  EXPECT_EQ(ShownGroup().front, Dialog(4019));
  bench::Wait(1800);
  LetGo(Power);
  bench::Wait(3000);
  ConnectRadar(false);
  EXPECT_FALSE(QuitFlag()) << "he let go in time";
  EXPECT_EQ(tGraphics::GetScreenOptions().brightness, brightness);
}

TEST(Power, HeldKeySwitchesOff) {
  Begin();
  const int brightness = tGraphics::GetScreenOptions().brightness;
  Hold(Power);
  bench::Wait(900);
  EXPECT_FALSE(QuitFlag());
  bench::Wait(200);
  LetGo(Power);
  EXPECT_TRUE(QuitFlag());
  EXPECT_EQ(tGraphics::GetScreenOptions().brightness, brightness) << "a short press dims";
}

}  // namespace
