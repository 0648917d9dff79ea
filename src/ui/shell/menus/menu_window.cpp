#include "ui/shell/menus/menu_window.h"

#include <algorithm>
#include <optional>

#include "core/text/translate.h"
#include "graphics/callout.h"
#include "host/device_key.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/page_names.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kWidth = 400;
constexpr int kRowHeight = 25;
constexpr int kMargin = 3;
constexpr int kScreenHeight = 600;
constexpr int kMostRowsShown = (kScreenHeight - 2 * kMargin - 1) / kRowHeight;
constexpr int kSubmenuLeft = 396;  // lies over the edge of its parent
constexpr int kHintDistance = 40;

bool IsSubmenu(int menu) { return menu != kPageMenu && menu != kMainMenu; }

}  // namespace

tMenuWindow::tMenuWindow(const tWindowOrder& order)
    : tWindow(order, tSize{}), serial(MenuServer().CurrentSerial()) {
  hasTitleBar = false;
}

void tMenuWindow::Open() {
  int menu = MenuServer().GetCurrentMenu();
  if (IsSubmenu(menu)) top = MenuServer().GetSelectedRowY();
  if (menu == kPageMenu && MenuServer().GetPageMenu().empty()) menu = kMainMenu;
  hint = MenuServer().GetMenuHint();
  hasOwnHint = !hint.IsEmpty();
  if (!hasOwnHint) hint = Tr("Press the MENU key again to access the main menu.");
  Build(menu);
}

void tMenuWindow::OnHide() {
  MenuServer().ForgetMenu(serial);
  rows.clear();  // they hold this window
}

// ---- the rows

void tMenuWindow::Build(int menu) {
  MenuServer().SetCurrentMenu(menu);
  rows.clear();
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetGroupWindowCount(kMenusMode, menu); ++i) {
    if (const auto stored = store->GetGroupWindow(kMenusMode, menu, i)) {
      AddRow(stored->key, stored->item);
    }
  }
  if (menu == kPageMenu) {
    for (const tWindowKey& key : MenuServer().GetPageMenu()) AddRow(key, {});
  }
  if (rows.empty()) return MenuServer().PopMenu();

  const int shown = std::min(static_cast<int>(rows.size()), kMostRowsShown);
  const int height = kRowHeight * shown + 2 * kMargin + 1;
  SetPlace(tRect::At({IsSubmenu(menu) ? kSubmenuLeft : 0, std::min(top, kScreenHeight - height)},
                     {kWidth, height}));
  selected = 0;
  firstShown = 0;
  PlaceRows();
}

void tMenuWindow::AddRow(const tWindowKey& key, const tDeviceDataIdent& item) {
  tWindowOrder order;
  order.key = key;
  order.canvas = tRef<tCanvas>(&Canvas());
  order.data = item;
  order.container = tRef<tWindow>(this);
  const tWindowHandle row = MakeWindow(order);
  if (!row) return;
  rows.push_back(row);
  row->SendCode(kOpenWindow);
}

void tMenuWindow::PlaceRows() {
  for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
    rows[i]->SetPlace(
        tRect::At({Place().left + kMargin, Place().top + kMargin + kRowHeight * (i - firstShown)},
                  {kWidth - 2 * kMargin, kRowHeight}));
  }
}

void tMenuWindow::Move(int by) {
  const int count = static_cast<int>(rows.size());
  if (count == 0) return;
  moved = true;
  selected = (selected + by + count) % count;
  firstShown = std::clamp(firstShown, selected - kMostRowsShown + 1, selected);
  PlaceRows();
  RequestRedraw();
}

void tMenuWindow::Tell(int code) {
  if (!rows.empty()) rows[selected]->SendCode(code);
}

void tMenuWindow::OnDataChanged() {
  for (const auto& row : rows) row->SendCode(kDataChanged);
}

void tMenuWindow::Draw() {
  Paint();
  const int count = static_cast<int>(rows.size());
  for (int i = firstShown; i < std::min(count, firstShown + kMostRowsShown); ++i) {
    if (i != selected) rows[i]->SendCode(kShowBehind);
  }
  if (rows.empty()) return;
  MenuServer().SetSelectedRowY(rows[selected]->Place().top - kMargin);
  Tell(ShownAs());  // last: its help lies over the others
  if (MenuServer().GetCurrentMenu() == kPageMenu && !moved && !ShowsHelp()) {
    DrawTextCalloutAt(tRef<tCanvas>(&Canvas()), hint, Place().left + kWidth / 2,
                      Place().bottom + kHintDistance);
  }
}

// ---- the keys

void tMenuWindow::RegisterKeyRepeat() {
  tWindow::RegisterKeyRepeat();
  // Left closes and opens windows, and would go on in whatever comes to the front.
  Shell().SetKeyRepeat(*this, static_cast<int>(tDeviceKey::Left), 0);
}

void tMenuWindow::OnUp(bool pressed) {
  if (pressed) Move(-1);
}

void tMenuWindow::OnDown(bool pressed) {
  if (pressed) Move(1);
}

void tMenuWindow::OnLeft(bool pressed) {
  moved = true;
  if (MenuServer().GetMenuDepth() > 1) {
    if (pressed) MenuServer().PopMenu();
  } else {
    Tell(pressed ? kLeftKey : KeyUp(kLeftKey));
  }
}

void tMenuWindow::OnRight(bool pressed) {
  moved = true;
  Tell(pressed ? kRightKey : KeyUp(kRightKey));
}

void tMenuWindow::OnEnt(bool pressed) { Tell(pressed ? kEntKey : KeyUp(kEntKey)); }

void tMenuWindow::OnExit(bool pressed) {
  if (!pressed) MenuServer().PopMenu();
}

void tMenuWindow::OnPages(bool pressed) {
  if (pressed) return;
  MenuServer().CloseAllMenus();
  const tGroupManagerProxy shell;
  shell.HandleKeyEvent(kPagesKey);
  shell.HandleKeyEvent(KeyUp(kPagesKey));
}

void tMenuWindow::OnMenu(bool pressed) {
  if (pressed) return;
  const int menu = MenuServer().GetCurrentMenu();
  if (IsSubmenu(menu) || (menu == kPageMenu && hasOwnHint)) return Beep();
  Build(menu == kPageMenu ? kMainMenu : kPageMenu);
  RequestFullRedraw();
}
