#include "ui/shell/shell.h"

#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/menu_window.h"
#include "ui/shell/menus/system_items.h"
#include "ui/shell/modes/pages_selector.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

void StartShell() {
  static tGroupManagerProxy shell;
  SetShell(&shell);
  AddWindow<tMenuWindow>(kMenuDialog);
  AddWindow<tPagesSelector>(kPagesSelectorDialog);
  AddWindow<tMenuItemWindow>({kMenuItemWindow, kAnyWindowId});
  AddSystemItems();
}
