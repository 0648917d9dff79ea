// What the GroupManager does with pages and popups.

#include <algorithm>
#include <utility>

#include "graphics/graphics.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/shell/modes/mode_server.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kFactoryMode = 6;
constexpr tWindowKey kCustomizeItem{kMenuItemWindow, 17};
constexpr int kLastInMenu = 32767;

/** Dialogs that are open once at most. */
constexpr tWindowKey kOnlyOnce[] = {
    {kDialogWindow, 5}, {kDialogWindow, 6}, {kDialogWindow, 12}, {kDialogWindow, 2072}};
/** Questions about the user's card and clock, which nobody answers in a factory. */
constexpr tWindowKey kNotInFactory[] = {{kDialogWindow, 13}, {kDialogWindow, 2013}};

}  // namespace

bool tGroupManager::IsInFactoryTest() const { return pages.Mode() == kFactoryMode; }

// ---- pages

bool tGroupManager::SelectModeGroup(int mode, int group) {
  if (!pages.Show(mode, group, canvas)) {
    AddMissingPages();
    ModeServer().Load();
    if (!pages.Show(mode, group, canvas)) return false;
  }
  OpenPages();
  return true;
}

/** The stored page is no longer offered: any that the user may choose will do. */
void tGroupManager::ShowAnyPages() {
  for (const tModeEntry& mode : ModeServer().Modes()) {
    for (const tGroupEntry& group : mode.groups) {
      if (!mode.IsShown() || !group.IsShown()) continue;
      if (pages.Show(mode.mode, group.group, canvas)) return OpenPages();
    }
  }
}

void tGroupManager::OpenPages() {
  TellShownGroup();
  if (canvas) canvas->SetRestingColours();
  for (const tWindowRecord& page : pages) page.Send(kOpenWindow);
  Refresh();
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::Refresh() {
  const tWindowRecord* page = pages.InFront();
  if (!page) return;
  MenuServer().ClearPageMenu();
  page->Send(kBuildPageMenu);
  if (kPageLayoutSettings.Load().easyMode) return;
  if (pages.CountConfigurable() > 0) MenuServer().AddPageMenuItem(kCustomizeItem, kLastInMenu);
}

void tGroupManager::SelectNextWindow() {
  const int next = pages.NextSelectable();
  if (next == tPageGroup::kNone || next == pages.Selected()) return System().Beep();
  pages.Select(next);
  pages.StoreSelected();
  Refresh();
  settingsChanged = true;
  RequestRedraw(tRedraw::Now);
}

// ---- popups

void tGroupManager::OpenWindow(const tWindowKey& key, const tDeviceDataIdent& item) {
  if (IsInFactoryTest() && std::ranges::count(kNotInFactory, key) > 0) return;
  if (std::ranges::count(kOnlyOnce, key) > 0 && popups.Find(key)) return;
  tWindowRecord popup;
  popup.key = key;
  if (popups.HasRoomFor(key)) {
    tWindowOrder order;
    order.key = key;
    order.canvas = canvas;
    order.data = item;
    popup.Hold(MakeWindow(order));
  }
  if (!popup.window && key == kMenuWindow) MenuServer().ForgetMenu(MenuServer().CurrentSerial());
  AddPopup(std::move(popup));
}

void tGroupManager::OpenPopup(const tWindowHandle& window) {
  tWindowRecord popup;
  popup.key = window->Key();
  popup.Hold(window);
  AddPopup(std::move(popup));
}

void tGroupManager::AddPopup(tWindowRecord popup) {
  const tWindowHandle window = popup.window;
  const bool isFirstAlarm =
      popup.key.kind == kAlarmWindow && !(popups.Top() && popups.Top()->key.kind == kAlarmWindow);
  if (window && popups.Add(std::move(popup))) {
    if (isFirstAlarm && IsInFactoryTest()) {
      litBeforeAlarm = tGraphics::GetDisplayPower();
      tGraphics::SetDisplayPower(true);
    }
    window->SendCode(kOpenWindow);
  }
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::OnPopupGone(const tWindowRecord& popup) {
  if (popup.key.kind == kAlarmWindow && IsInFactoryTest()) {
    tGraphics::SetDisplayPower(litBeforeAlarm);
  }
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::CloseWindow(const tWindowKey& key) {
  if (const auto popup = popups.Take(key)) OnPopupGone(*popup);
}

void tGroupManager::ClosePopup(const tWindow& window) {
  if (const auto popup = popups.Take(window)) OnPopupGone(*popup);
}

void tGroupManager::CloseAllPopups() {
  while (const auto popup = popups.TakeTop()) OnPopupGone(*popup);
}

void tGroupManager::CloseDialogs() {
  std::vector<tRef<tWindow>> dialogs;
  for (const tWindowRecord& popup : popups) {
    if (popup.key.kind != kSteeringWindow) dialogs.push_back(popup.window.Window());
  }
  for (const auto& dialog : dialogs) ClosePopup(*dialog);
}

void tGroupManager::SetPopupActive(const tWindowKey& key, bool active) {
  tWindowRecord* popup = popups.Find(key);
  if (!popup) return;
  popup->active = active;
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::SetPopupsInputEnabled(bool on) {
  for (tWindowRecord& popup : popups) popup.active = on;
  RequestRedraw(tRedraw::Now);
}

// ---- the edge between the pages of a group

namespace {

constexpr int kNarrowestPage = 200;

/** Moves one side of all pages that touch an edge; false when one would get too small. */
bool MoveEdge(std::vector<tGroupWindow>& pages, std::int16_t tScreenPoint::*axis, int edge,
              int by) {
  for (tGroupWindow& page : pages) {
    if (page.position.*axis == edge) {
      page.position.*axis += static_cast<std::int16_t>(by);
      page.size.*axis -= static_cast<std::int16_t>(by);
    } else if (page.position.*axis + page.size.*axis == edge) {
      page.size.*axis += static_cast<std::int16_t>(by);
    }
    if (page.size.*axis < kNarrowestPage) return false;
  }
  return true;
}

}  // namespace

void tGroupManager::MoveSplit(const tWindow& page, int dx, int dy) {
  const int mode = pages.Mode(), group = pages.Group();
  const tDataStorageProxy store;
  std::vector<tGroupWindow> layout;
  for (int i = 0; i < store->GetGroupWindowCount(mode, group); ++i) {
    layout.push_back(store->GetGroupWindow(mode, group, i).value());
  }
  const tRect& place = page.Place();
  // The edge inside the screen: the right or lower one, unless the page ends at the screen's.
  const int column = place.right < 799 ? place.right + 1 : place.left;
  const int row = place.bottom < 599 ? place.bottom + 1 : place.top;
  const bool moved = dx != 0 ? column > 0 && MoveEdge(layout, &tScreenPoint::x, column, dx)
                             : row > 0 && MoveEdge(layout, &tScreenPoint::y, row, dy);
  if (!moved) return System().Beep();

  while (store->GetGroupWindowCount(mode, group) > 0) store->DeleteGroupWindow(mode, group, 0);
  for (const tGroupWindow& window : layout) store->AddGroupWindow(mode, group, window);
  store->SetGroupCurrentWindow(mode, group, pages.Selected());
  SelectModeGroup(mode, group);
}
