#include "ui/shell/menus/system_items.h"

#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/reset_settings.h"
#include "ui/shell/menus/software_information.h"
#include "ui/toolkit/window_manager.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tMenuItemKind;

void TogglePopupHelp(tMenuItemWindow&) {
  tGroupManagerProxy().SetPopupHelp(!kPopupHelpSetting.Load().on);
  kPopupHelpSetting.Commit();
}

constexpr tMenuItem kItems[] = {
    {.id = 0, .title = "Help", .help = "Show operation instructions.", .kind = Dialog},
    {.id = 1,
     .title = "Software Information",
     .help = "Show the product name and software version.",
     .kind = Dialog,
     .run = ShowSoftwareInformation},
    {.id = 2,
     .title = "Screen",
     .help = "Change the contrast, brightness, or color scheme.",
     .kind = Dialog,
     .opens = kScreenDialog},
    {.id = 3,
     .title = "Sounds",
     .help = "Enable or disable the sound, set the volume, or set the alarm style.",
     .kind = Dialog,
     .opens = kSoundsDialog},
    {.id = 4,
     .title = "Reset Options",
     .help = "Resets all options to factory default settings.",
     .question = "Reset all the options?",
     .run = [](tMenuItemWindow&) { ResetAllSettings(); }},
    {.id = 5,
     .title = "System Setup",
     .help = "Set general configuration options.",
     .kind = Submenu,
     .submenu = kSystemMenu},
    {.id = 6,
     .title = "Popup Help",
     .help = "Turns popup help on or off.",
     .kind = Check,
     .run = TogglePopupHelp,
     .isChecked = [] { return kPopupHelpSetting.Load().on; }},
    {.id = 8,
     .title = "Set Language",
     .help = "Choose which language text appears in.",
     .kind = Dialog,
     .opens = kLanguageDialog},
    {.id = 9,
     .title = "Browse Files",
     .help = "View the installed MMC cards or Harddrive and the files they contain.",
     .kind = Dialog,
     .opens = kBrowseFilesDialog},
    {.id = 10,
     .title = "Check Free Storage",
     .help = "View the remaining storage available for waypoints, trails, etc.",
     .kind = Dialog,
     .opens = kFreeStorageDialog},
    {.id = 11,
     .title = "Overlay Data",
     .help = "Choose what items show overlaid on the window.",
     .kind = Dialog,
     .opens = kOverlayDataDialog},
    {.id = 12,
     .title = "Resize Window",
     .help = "Allows you to adjust the widths of the two windows.",
     .kind = Dialog,
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { tWindowManager::SetResizing(true); }},
    {.id = 15,
     .title = "Transparency",
     .help = "Adjust the level of transparency for dialogs.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kTransparencyDialog},
    {.id = 17,
     .title = "Customize",
     .help = "Customize the data shown on this screen.",
     .kind = Dialog,
     .closesMenus = true,
     .run =
         [](tMenuItemWindow&) {
           tGroupManagerProxy().BeginWindowSelectionAt({0, 0});
         },
     .isGreyed = [] { return ShownGroup().configurablePages == 0; }},
    {.id = 28,
     .title = "Simulators",
     .help = "Produce a simulation of key components.",
     .kind = Dialog,
     .opens = kSimulatorsDialog},
};

}  // namespace

void AddSystemItems() { AddMenuItems(kItems); }
