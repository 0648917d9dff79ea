#include "ui/shell/menus/menu_server.h"

#include <algorithm>
#include <mutex>

#include "kernel/server.h"
#include "ui/toolkit/shell.h"

void tMenuServer::PushMenu(int menu) {
  {
    std::lock_guard guard(mutex);
    if (menus.size() >= kMostMenus) return;
    menus.push_back({menu, nextSerial++});
  }
  Shell().OpenWindow(kMenuDialog);
}

void tMenuServer::PopMenu() {
  {
    std::lock_guard guard(mutex);
    if (menus.empty()) return;
    menus.pop_back();
  }
  Shell().CloseWindow(kMenuDialog);
}

void tMenuServer::CloseAllMenus() {
  while (GetMenuDepth() > 0) PopMenu();
}

int tMenuServer::GetCurrentMenu() const {
  std::lock_guard guard(mutex);
  return menus.empty() ? kNoMenu : menus.back().menu;
}

void tMenuServer::SetCurrentMenu(int menu) {
  std::lock_guard guard(mutex);
  if (!menus.empty()) menus.back().menu = menu;
}

int tMenuServer::GetMenuDepth() const {
  std::lock_guard guard(mutex);
  return static_cast<int>(menus.size());
}

int tMenuServer::CurrentSerial() const {
  std::lock_guard guard(mutex);
  return menus.empty() ? -1 : menus.back().serial;
}

void tMenuServer::ForgetMenu(int serial) {
  std::lock_guard guard(mutex);
  std::erase_if(menus, [serial](const tOpenMenu& open) { return open.serial == serial; });
}

void tMenuServer::SetSelectedRowY(int y) {
  std::lock_guard guard(mutex);
  selectedRowY = y;
}

int tMenuServer::GetSelectedRowY() const {
  std::lock_guard guard(mutex);
  return selectedRowY;
}

void tMenuServer::AddPageMenuItem(const tWindowKey& item, int order) {
  std::lock_guard guard(mutex);
  auto place = pageMenu.begin();
  for (; place != pageMenu.end(); ++place) {
    if (place->key == item) return;
    if (place->order >= order) break;
  }
  pageMenu.insert(place, {item, order});
}

void tMenuServer::ClearPageMenu() {
  std::lock_guard guard(mutex);
  pageMenu.clear();
}

std::vector<tWindowKey> tMenuServer::GetPageMenu() const {
  std::lock_guard guard(mutex);
  std::vector<tWindowKey> keys;
  for (const tPageMenuItem& item : pageMenu) keys.push_back(item.key);
  return keys;
}

void tMenuServer::SetMenuHint(const tString& text) {
  std::lock_guard guard(mutex);
  hint = text;
}

tString tMenuServer::GetMenuHint() const {
  std::lock_guard guard(mutex);
  return hint;
}

tMenuServer& MenuServer() {
  static tMenuServer server;
  return server;
}

void StartMenuServer() { StartServerWithoutAddress(tComponent::MenuServer); }
