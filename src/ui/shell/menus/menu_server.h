#pragma once

#include <cstdint>
#include <vector>

#include "core/text/string.h"
#include "kernel/mutex.h"
#include "ui/toolkit/window_names.h"
#include "userdata/window_key.h"

/** Menus that the unit always has. A menu is a group of page mode 0: its windows, in their order,
 *  are the menu's items. */
enum tMenuId : int {
  kPageMenu = 0,  // its items, and then those that the page adds
  kMainMenu = 1,
  kSystemMenu = 2,
  kGpsMenu = 3,
  kAlarmsMenu = 4,
  kTimersMenu = 5,
  kSonarMenu = 6,
  kUtilitiesMenu = 11,
  kNetworkMenu = 13,
  kN2kMenu = 14,
  kNoMenu = 1000,
};

/** The open menus, one on top of the other, each in a window of its own; and what the page shown
 *  adds to its menu. For any task. */
class tMenuServer {
 public:
  static constexpr int kMostMenus = 20;

  /** Opens a menu over the others; nothing when 20 are open. */
  void PushMenu(int menu);
  /** Closes the one in front. */
  void PopMenu();
  void CloseAllMenus();

  /** kNoMenu when none is open. */
  int GetCurrentMenu() const;
  /** The window in front shows another menu from now on. */
  void SetCurrentMenu(int menu);
  int GetMenuDepth() const;

  /** What tells the menu in front from all that were or will be open. */
  int CurrentSerial() const;
  /** The window of a menu has gone, by whatever way: the menu is no longer open. */
  void ForgetMenu(int serial);

  /** Where the next submenu opens: the screen row of the selected item. */
  void SetSelectedRowY(int y);
  int GetSelectedRowY() const;

  /** An entry of the page's own menu. Small orders come first, among equals the newest. */
  void AddPageMenuItem(const tWindowKey& item, int order);
  void ClearPageMenu();
  std::vector<tWindowKey> GetPageMenu() const;

  /** What stands under the page's menu; empty for the usual line about the main menu. */
  void SetMenuHint(const tString& text);
  tString GetMenuHint() const;

 private:
  struct tOpenMenu {
    int menu;
    int serial;
  };
  struct tPageMenuItem {
    tWindowKey key;
    int order;
  };

  mutable tMutex mutex{tLockRank::Service};
  std::vector<tOpenMenu> menus;
  int nextSerial = 0;
  std::vector<tPageMenuItem> pageMenu;
  int selectedRowY = 0;
  tString hint;
};

tMenuServer& MenuServer();

/** The service's row of the task table. It is only called directly. */
void StartMenuServer();
