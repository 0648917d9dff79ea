#include "ui/shell/menus/system_items.h"

#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/reset_settings.h"
#include "ui/shell/menus/software_information.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/window_manager.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tMenuItemKind;

void TogglePopupHelp(tMenuItemWindow&) {
  tGroupManagerProxy().SetPopupHelp(!kPopupHelpSetting.Load().on);
  kPopupHelpSetting.Commit();
}

constexpr tMenuItem kItems[] = {
    {.id = kHelpItem, .title = "Help", .help = "Show operation instructions.", .kind = Dialog},
    {.id = kSoftwareInformationItem,
     .title = "Software Information",
     .help = "Show the product name and software version.",
     .kind = Dialog,
     .run = ShowSoftwareInformation},
    {.id = kScreenItem,
     .title = "Screen",
     .help = "Change the contrast, brightness, or color scheme.",
     .kind = Dialog,
     .opens = kScreenDialog},
    {.id = kSoundsItem,
     .title = "Sounds",
     .help = "Enable or disable the sound, set the volume, or set the alarm style.",
     .kind = Dialog,
     .opens = kSoundsDialog},
    {.id = kResetOptionsItem,
     .title = "Reset Options",
     .help = "Resets all options to factory default settings.",
     .question = "Reset all the options?",
     .run = [](tMenuItemWindow&) { ResetAllSettings(); }},
    {.id = kSystemSetupItem,
     .title = "System Setup",
     .help = "Set general configuration options.",
     .kind = Submenu,
     .submenu = kSystemMenu},
    {.id = kPopupHelpItem,
     .title = "Popup Help",
     .help = "Turns popup help on or off.",
     .kind = Check,
     .run = TogglePopupHelp,
     .isChecked = [] { return kPopupHelpSetting.Load().on; }},
    {.id = kSetLanguageItem,
     .title = "Set Language",
     .help = "Choose which language text appears in.",
     .kind = Dialog,
     .opens = kLanguageDialog},
    {.id = kBrowseFilesItem,
     .title = "Browse Files",
     .help = "View the installed MMC cards or Harddrive and the files they contain.",
     .kind = Dialog,
     .opens = kBrowseFilesDialog},
    {.id = kCheckFreeStorageItem,
     .title = "Check Free Storage",
     .help = "View the remaining storage available for waypoints, trails, etc.",
     .kind = Dialog,
     .opens = kFreeStorageDialog},
    {.id = kOverlayDataItem,
     .title = "Overlay Data",
     .help = "Choose what items show overlaid on the window.",
     .kind = Dialog,
     .opens = kOverlayDataDialog},
    {.id = kResizeWindowItem,
     .title = "Resize Window",
     .help = "Allows you to adjust the widths of the two windows.",
     .kind = Dialog,
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { tWindowManager::SetResizing(true); }},
    {.id = kTransparencyItem,
     .title = "Transparency",
     .help = "Adjust the level of transparency for dialogs.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kTransparencyDialog},
    {.id = kCustomizeItem,
     .title = "Customize",
     .help = "Customize the data shown on this screen.",
     .kind = Dialog,
     .closesMenus = true,
     .run =
         [](tMenuItemWindow&) {
           tGroupManagerProxy().BeginWindowSelectionAt({0, 0});
         },
     .isGreyed = [] { return ShownGroup().configurablePages == 0; }},
    {.id = kSimulatorsItem,
     .title = "Simulators",
     .help = "Produce a simulation of key components.",
     .kind = Dialog,
     .opens = kSimulatorsDialog},
};

}  // namespace

void AddSystemItems() { AddMenuItems(kItems); }
