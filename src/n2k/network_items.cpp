#include "n2k/network_items.h"

#include "kernel/host/device_model.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/setting_switch.h"
#include "userdata/settings/network.h"

namespace {

constexpr tMenuItem kItems[] = {
    {.id = 29,
     .title = "Waypoint Sharing",
     .help = "Allows head units, with this feature enabled, to share waypoints across the NMEA "
             "2000 network.",
     .kind = tMenuItemKind::Check,
     .run = ToggleSetting<kWaypointSharing, &tWaypointSharing::on>,
     .isChecked = IsSettingOn<kWaypointSharing, &tWaypointSharing::on>},
    {.id = 31,
     .title = "Backlight Synchronization",
     .help = "Allows head units, with this feature enabled, to synchronize their backlight levels "
             "across the NMEA 2000 network.",
     .kind = tMenuItemKind::Check,
     .run = ToggleSetting<kBacklightSharing, &tBacklightSharing::on>,
     .isChecked = IsSettingOn<kBacklightSharing, &tBacklightSharing::on>},
};

}  // namespace

void AddNetworkItems() {
  AddMenuItems(kItems, [] { return GetModelGpsOption() != tGpsOption::BuiltIn; });
}
