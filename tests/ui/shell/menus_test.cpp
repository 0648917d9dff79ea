#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/shell_bench.h"
#include "userdata/data_storage_proxy.h"

using namespace shell_bench;
using enum tDeviceKey;

namespace {

constexpr int kSubmenu = 50, kLongMenu = 51;
std::string acted;
bool checked = false;

void Note(const char* what) { acted += what; }

constexpr tMenuItem kItems[] = {
    {.id = 9000, .title = "Submenu", .kind = tMenuItemKind::Submenu, .submenu = kSubmenu},
    {.id = 9001, .title = "Act", .run = [](tMenuItemWindow&) { Note("a"); }},
    {.id = 9002,
     .title = "Not now",
     .run = [](tMenuItemWindow&) { Note("n"); },
     .isGreyed = [] { return true; }},
    {.id = 9003, .title = "Not here", .isListed = [] { return false; }},
    {.id = 9004, .title = "Ask", .question = "Sure?", .run = [](tMenuItemWindow&) { Note("q"); }},
    {.id = 9005,
     .title = "Check",
     .kind = tMenuItemKind::Check,
     .run = [](tMenuItemWindow&) { checked = !checked; },
     .isChecked = [] { return checked; }},
    {.id = 9006,
     .title = "Dialog",
     .kind = tMenuItemKind::Dialog,
     .closesMenus = true,
     .opens = {kDialogWindow, 5005}},
};

void Fill(int menu, std::initializer_list<int> items) {
  const tDataStorageProxy store;
  store->DeleteGroup(0, menu);
  for (const int item : items) {
    tGroupWindow row;
    row.key = {kMenuItemWindow, item};
    store->AddGroupWindow(0, menu, row);
  }
}

class Menus : public testing::Test {
 protected:
  void SetUp() override {
    AddMenuItems(kItems);
    Begin();
    Fill(kMainMenu, {9000, 9003, 9002, 9004, 9005, 9006, 9999});
    Fill(kSubmenu, {9001});
    acted.clear();
    Open(kMainMenu);
  }
  void Open(int menu) {
    Do([=](auto& shell) { shell.PushMenu(menu); });
  }
  void Type(std::initializer_list<tDeviceKey> keys) {
    for (const tDeviceKey key : keys) Press(key);
  }
  int Depth() const { return MenuServer().GetMenuDepth(); }
};

TEST_F(Menus, SubmenusOpenBesideAndCloseAgain) {
  Type({Right, Enter});
  EXPECT_EQ(acted, "a");
  EXPECT_EQ(Depth(), 2);
  Type({Left});
  EXPECT_EQ(Depth(), 1);
  Type({Exit});
  EXPECT_EQ(ShownGroup().popups, 0);
  EXPECT_EQ(Keys(), "") << "the page hears nothing of it";
}

TEST_F(Menus, LeftActsOnceHoweverLongItIsHeld) {
  Type({Right});
  Hold(Left);
  for (int i = 0; i < 10; ++i) {
    bench::Wait(150);
    EXPECT_EQ(Depth(), 1);
  }
  LetGo(Left);
}

TEST_F(Menus, LeaveOutWhatDoesNotApplyAndRefuseWhatIsGreyed) {
  Type({Down, Enter});
  EXPECT_EQ(acted, "") << "the second row is the greyed one";
  Type({Up, Up, Enter});
  EXPECT_EQ(ShownGroup().front, Dialog(5005)) << "the last row is the last known item";
  EXPECT_EQ(Depth(), 0);
}

TEST_F(Menus, AskBeforeTheyAct) {
  Type({Down, Down, Enter, Enter});
  EXPECT_EQ(acted, "") << "the standard answer is No";
  Type({Enter, Left, Enter});
  EXPECT_EQ(acted, "q");
  Type({Enter, Exit});
  EXPECT_EQ(acted, "q");
  EXPECT_EQ(Depth(), 1);
}

TEST_F(Menus, CheckItemsStayOpen) {
  Type({Down, Down, Down, Enter});
  EXPECT_TRUE(checked);
  Type({Right});
  EXPECT_FALSE(checked);
  EXPECT_EQ(Depth(), 1);
}

TEST_F(Menus, PagesKeyLeadsToThePages) {
  Type({Right, Pages});
  EXPECT_EQ(Depth(), 0);
  EXPECT_EQ(Keys(), "10:15 10:16");
}

TEST_F(Menus, MenuKeyTurnsThePageMenuIntoTheMainMenu) {
  Type({Exit});
  MenuServer().AddPageMenuItem({kMenuItemWindow, 9001}, 5);
  Open(kPageMenu);
  Type({Enter});
  EXPECT_EQ(acted, "a");
  Type({Menu});
  EXPECT_EQ(MenuServer().GetCurrentMenu(), kMainMenu);
  Type({Menu});
  EXPECT_EQ(MenuServer().GetCurrentMenu(), kPageMenu);
  EXPECT_EQ(ShownGroup().popups, 1);
}

TEST_F(Menus, EmptyOnesCloseThemselves) {
  Open(kNetworkMenu);
  EXPECT_EQ(Depth(), 1);
  EXPECT_EQ(ShownGroup().popups, 1);
}

TEST_F(Menus, ForgottenWhenTheirWindowsAreTakenAway) {
  Type({Right});
  Do([](auto& shell) { shell.CloseAllPopups(); });
  EXPECT_EQ(Depth(), 0);
}

TEST_F(Menus, OneThatFindsNoPlaceIsNotOpen) {
  for (int i = 0; i < 20; ++i) Do([](auto& shell) { shell.OpenWindow(Dialog(5001)); });
  Open(kSubmenu);
  EXPECT_EQ(Depth(), 1);
}

TEST(MenuServer, SortsWhatPagesAdd) {
  struct {
    std::initializer_list<std::pair<int, int>> added;  // item and order
    const char* listed;
  } const cases[] = {
      {{{1, 20}, {2, 10}, {3, 32767}}, "213"},
      {{{1, 5}, {2, 5}}, "21"},
      {{{1, 210}, {1, 210}}, "1"},
      {{{1, 10}, {1, 20}}, "1"},
  };
  for (const auto& c : cases) {
    tMenuServer server;
    for (const auto& [item, order] : c.added)
      server.AddPageMenuItem({kMenuItemWindow, item}, order);
    std::string listed;
    for (const tWindowKey& key : server.GetPageMenu()) listed += std::to_string(key.id);
    EXPECT_EQ(listed, c.listed);
  }
}

}  // namespace
