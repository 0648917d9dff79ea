#include "ui/shell/groupmanager/group_manager_proxy.h"

#include <optional>

#include "kernel/component_server.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/groupmanager/group_manager_call.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/system.h"
#include "userdata/data_ident.h"

namespace {

void Ask(std::function<void(tGroupManager&)> wish) {
  Post<tGroupManagerCall>(tComponentServer::Lookup(tComponent::GroupManager).address,
                          std::move(wish));
}

/** A wish that names a window. The window's object stays until the wish is done, so that no other
 *  window can be taken for it. */
void AskFor(const tWindow& window, std::function<void(tGroupManager&, tWindow&)> wish) {
  const auto held = tRef<tWindow>::IfHeld(const_cast<tWindow*>(&window));
  if (!held) return;
  Ask([held, wish = std::move(wish)](tGroupManager& manager) { wish(manager, *held); });
}

}  // namespace

void tGroupManagerProxy::Start() const { Ask(&tGroupManager::Start); }
void tGroupManagerProxy::PowerOff() const { Ask(&tGroupManager::PowerOff); }

void tGroupManagerProxy::SelectModeGroup(int mode, int group) const {
  Ask([=](tGroupManager& manager) { manager.SelectModeGroup(mode, group); });
}

void tGroupManagerProxy::SelectNextWindow() const { Ask(&tGroupManager::SelectNextWindow); }
void tGroupManagerProxy::Refresh() const { Ask(&tGroupManager::Refresh); }

void tGroupManagerProxy::BeginWindowSelection() const {
  Ask([](tGroupManager& manager) { manager.picker.PickPage(); });
}

void tGroupManagerProxy::BeginWindowSelectionAt(tScreenPoint at) const {
  Ask([=](tGroupManager& manager) { manager.picker.PickDataPage(at); });
}

void tGroupManagerProxy::OpenWindowWithData(const tWindowKey& key,
                                            const tDeviceDataIdent& item) const {
  Ask([=](tGroupManager& manager) { manager.OpenWindow(key, item); });
}

void tGroupManagerProxy::CloseAllPopups() const { Ask(&tGroupManager::CloseAllPopups); }
void tGroupManagerProxy::FinishAllPopups() const { Ask(&tGroupManager::FinishAllPopups); }

void tGroupManagerProxy::SetPopupActive(const tWindowKey& key, bool active) const {
  Ask([=](tGroupManager& manager) { manager.SetPopupActive(key, active); });
}

void tGroupManagerProxy::SetPopupsInputEnabled(bool on) const {
  Ask([=](tGroupManager& manager) { manager.SetPopupsInputEnabled(on); });
}

void tGroupManagerProxy::HoldExit(bool alsoInDialogs) const {
  constexpr int kToNoticeMs = 500;
  const tShellTimer timer = alsoInDialogs ? tShellTimer::ExitHeld : tShellTimer::ExitHeldOnPages;
  Ask([=](tGroupManager& manager) { manager.timers.Start(timer, kToNoticeMs); });
}

void tGroupManagerProxy::HandleKeyEvent(int code) const {
  Ask([=](tGroupManager& manager) { manager.Route(code); });
}

void tGroupManagerProxy::SetKeyTestMode(bool on) const {
  Ask([=](tGroupManager& manager) { manager.SetKeyTestMode(on); });
}

void tGroupManagerProxy::ShowProgress(const tString& work, int percent) const {
  Ask([=](tGroupManager& manager) { manager.progress.Show(work, percent); });
}

void tGroupManagerProxy::HideProgress(const tString& work) const {
  Ask([=](tGroupManager& manager) { manager.progress.Hide(work); });
}

void tGroupManagerProxy::SetLanguage(tLanguage language) const {
  kLanguageSetting.Save({language});
  Ask([=](tGroupManager& manager) { manager.SetLanguage(language); });
}

void tGroupManagerProxy::SetPopupHelp(bool on) const {
  kPopupHelpSetting.Save({on});
  Ask([=](tGroupManager& manager) { manager.SetPopupHelp(on); });
}

void tGroupManagerProxy::SetSkinFile(const tString& path) const {
  kSkinSetting.Save({path});
  kSkinSetting.Commit();
}

// ---- what windows ask for

void tGroupManagerProxy::RequestRedraw(tRedraw how) {
  Ask([=](tGroupManager& manager) { manager.RequestRedraw(how); });
}

void tGroupManagerProxy::RequestRedraw(const tWindow& window, tRedraw how) {
  AskFor(window, [=](tGroupManager& manager, tWindow& held) { manager.RequestRedraw(held, how); });
}

void tGroupManagerProxy::NotifyDisplaySettingsChanged() {
  Ask(&tGroupManager::DisplaySettingsChanged);
}

void tGroupManagerProxy::OpenPopup(const tWindowHandle& window) {
  Ask([=](tGroupManager& manager) { manager.OpenPopup(window); });
}

void tGroupManagerProxy::OpenWindow(const tWindowKey& key) {
  Ask([=](tGroupManager& manager) { manager.OpenWindow(key); });
}

void tGroupManagerProxy::ClosePopup(const tWindow& window) {
  AskFor(window, [](tGroupManager& manager, tWindow& held) { manager.ClosePopup(held); });
}

void tGroupManagerProxy::CloseWindow(const tWindowKey& key) {
  Ask([=](tGroupManager& manager) { manager.CloseWindow(key); });
}

void tGroupManagerProxy::SetKeyRepeat(const tWindow& window, int deviceKey, int periodMs) {
  AskFor(window, [=](tGroupManager& manager, tWindow& held) {
    tWindowRecord* record = manager.Find(held);
    if (!record) return;
    if (periodMs > 0) {
      record->repeats[deviceKey] = periodMs;
    } else {
      record->repeats.erase(deviceKey);
    }
  });
}

void tGroupManagerProxy::EnableKeyRepeat(const tWindow& window, bool on) {
  AskFor(window, [=](tGroupManager& manager, tWindow& held) {
    if (tWindowRecord* record = manager.Find(held)) record->takesAllKeys = on;
  });
}

void tGroupManagerProxy::Beep() { System().Beep(); }

void tGroupManagerProxy::PushMenu(int menu) { MenuServer().PushMenu(menu); }
void tGroupManagerProxy::CloseAllMenus() { MenuServer().CloseAllMenus(); }
void tGroupManagerProxy::AddPageMenuItem(const tWindowKey& item, int order) {
  MenuServer().AddPageMenuItem(item, order);
}

bool tGroupManagerProxy::IsSplitPage(const tWindow& page) {
  const tRect& place = page.Place();
  if (page.Key().kind != kPageWindow || place == tRect{0, 0, 799, 599}) return false;
  const tShownGroup shown = ShownGroup();
  return shown.pages == 2 || shown.Is(tPages::MapSonarAndSteering);
}

bool tGroupManagerProxy::MoveSplit(const tWindow& page, int dx, int dy) {
  AskFor(page, [=](tGroupManager& manager, tWindow& held) { manager.MoveSplit(held, dx, dy); });
  return true;
}
