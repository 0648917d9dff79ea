#include "core/trace.h"
#include "kernel/start.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/system.h"
#include "userdata/data_storage_proxy.h"

void tGroupManager::PowerOff() {
  keys.PowerOffBegins();
  MenuServer().CloseAllMenus();
  FinishAllPopups();
  System().FlushForPowerOff();
  if (tDataStorageProxy()->SaveAll() != kStored) DbgPrintf("Power-off: user data is not saved");
  System().PowerOff();
  SetQuitFlag();
  keys.ReleaseAll();
}

void tGroupManager::EraseUnit() {
  tDataStorageProxy()->EraseAll();
  System().PowerOff();
  SetQuitFlag();
}
