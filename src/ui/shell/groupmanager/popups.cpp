// What the GroupManager does with the popups over its pages.

#include <algorithm>
#include <utility>

#include "graphics/graphics.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

/** Dialogs that are open once at most. */
constexpr tWindowKey kOnlyOnce[] = {kScreenDialog, kSoundsDialog, kLanguageDialog, kUnnamedDialog};
/** Questions about the user's card and clock, which nobody answers in a factory. */
constexpr tWindowKey kNotInFactory[] = {kFormatQuestionDialog, kTimeSettingsDialog};

}  // namespace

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
  if (!popup.window && key == kMenuDialog) MenuServer().ForgetMenu(MenuServer().CurrentSerial());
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

void tGroupManager::FinishAllPopups() {
  // From the top down: what was entered in a dialog may belong to the one that opened it.
  for (auto popup = popups.end(); popup != popups.begin();) (--popup)->Send(kUnitGoesOff);
  CloseAllPopups();
}

void tGroupManager::ClosePassingNotices(int keyCode) {
  if (keyCode == kEntKey || keyCode == kExitKey || keyCode == kPwrKey) return;
  while (const tWindowRecord* target = TargetOf(keyCode)) {
    const auto* notice = dynamic_cast<const tMessageBox*>(target->window.Get());
    if (!notice || !notice->GivesWayTo(keyCode)) return;
    ClosePopup(*notice);
  }
}

void tGroupManager::CloseDialogs() {
  std::vector<tRef<tWindow>> dialogs;
  for (const tWindowRecord& popup : popups) {
    const bool stays = popup.key.kind == kSteeringWindow || popup.key.kind == kAlarmWindow;
    if (!stays) dialogs.push_back(popup.window.Window());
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
