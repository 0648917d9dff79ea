#include "n2k/network_items.h"

#include "kernel/host/device_model.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/setting_switch.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/network.h"

namespace {

using enum tMenuItemKind;

constexpr tMenuItem kItems[] = {
    {.id = kNetworkSetupItem,
     .title = "Network Setup",
     .help = "Setup and Configuration for all network devices",
     .kind = Submenu,
     .submenu = kNetworkMenu},
    {.id = kBusSetupItem,
     .title = "Bus Setup",
     .help = "Configure all connected NMEA 2000 devices",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kBusSetupDialog},
    {.id = kFuelManagementItem,
     .title = "Fuel Management",
     .help = "Maintain and Configure Fuel Flow and Fuel Consumption",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kFuelManagementDialog},
    {.id = kN2kAlarmsItem,
     .title = "NMEA 2000 Alarms",
     .help = "Turn NMEA 2000 alarms on or off and change alarm thresholds.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kNetworkAlarmsDialog},
    {.id = kN2kItem,
     .title = "NMEA 2000",
     .help = "NMEA 2000 Setup and Configuration.",
     .kind = Submenu,
     .submenu = kN2kMenu},
    {.id = kWaypointSharingItem,
     .title = "Waypoint Sharing",
     .help = "Allows head units, with this feature enabled, to share waypoints across the NMEA "
             "2000 network.",
     .kind = Check,
     .run = ToggleSetting<kWaypointSharing, &tWaypointSharing::on>,
     .isChecked = IsSettingOn<kWaypointSharing, &tWaypointSharing::on>},
    {.id = kBacklightSynchronizationItem,
     .title = "Backlight Synchronization",
     .help = "Allows head units, with this feature enabled, to synchronize their backlight levels "
             "across the NMEA 2000 network.",
     .kind = Check,
     .run = ToggleSetting<kBacklightSharing, &tBacklightSharing::on>,
     .isChecked = IsSettingOn<kBacklightSharing, &tBacklightSharing::on>},
};

}  // namespace

/** Units with a receiver of their own are on no network. */
void AddNetworkItems() {
  AddMenuItems(kItems, [] { return GetModelGpsOption() != tGpsOption::BuiltIn; });
}
