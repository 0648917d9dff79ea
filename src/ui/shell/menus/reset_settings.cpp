#include "ui/shell/menus/reset_settings.h"

#include <algorithm>

#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/shell/unit_steps.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_receiver.h"

namespace {

constexpr int kLastOption = 137;
/** Position, trail and clock data, demo mode, hours and distances, recent destinations, and what
 *  the unit is called on the network. */
constexpr int kKept[] = {25, 33, 34, 35, 36, 85, 86, 96, 102, 124, 135, 136};
/** The data boxes, a sub-record for each page: only the first is shared and goes. */
constexpr int kDataBoxes = 84;

}  // namespace

void ResetAllSettings() {
  const tDataStorageProxy store;
  for (int record = 1; record <= kLastOption; ++record) {
    if (std::ranges::count(kKept, record) > 0) continue;
    record == kDataBoxes ? store->DeleteSetting(record, 0) : store->DeleteSettings(record);
  }
  store->DeleteSettings(kUsersBoat.number);  // with the starting position that he has entered
  MenuServer().CloseAllMenus();
  store->DeleteAllLayerGroups();
  RunUnitSteps(tUnitMoment::SettingsReset);

  tGroupManagerProxy shell;
  shell.SetLanguage(tLanguage::NotSet);
  shell.NotifyDisplaySettingsChanged();
  for (int i = store->GetModeCount() - 1; i >= 0; --i) {
    store->SetModeCurrentGroup(store->GetModeAt(i), 0);
  }
  WriteDefaultPages();
  shell.Start();
}
