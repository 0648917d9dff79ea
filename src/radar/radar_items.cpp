#include "radar/radar_items.h"

#include "core/text/translate.h"
#include "nav/serial/serial_settings.h"
#include "radar/radar_page_mode.h"
#include "radar/radar_settings.h"
#include "services/sensors/radar_control.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/setting_switch.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tMenuItemKind;

bool IsDemo() { return kDemoModeSetting.Load().on; }

/** Echoes leave no trail for a moment, which wipes those there. */
void ClearTrails(tMenuItemWindow&) {
  const tRadarInstallation installation = kRadarInstallation.Load();
  tRadarInstallation withoutTrails = installation;
  withoutTrails.trailSeconds = 0;
  kRadarInstallation.Save(withoutTrails);
  kRadarInstallation.Save(installation);
}

/** The question names a state. The answer goes by it, whatever the scanner did meanwhile. */
void AskForPower(tMenuItemWindow& item) {
  const bool isOff = IsRadarOff(RadarControl().GetState());
  AskFirst(
      item,
      {.text = isOff ? Tr("Radar power is currently off.\n\nDo you want to turn the radar on?")
                     : Tr("Radar power is currently on.\n\nDo you want to turn the radar off?"),
       .title = Tr("Warning:  Radar Power"),
       .icon = kWarningIcon,
       .beginsWithYes = !isOff},
      [isOff] { isOff ? RadarControl().PowerOn() : RadarControl().PowerOff(); });
}

/** Of the port that has the radar, or else of port 1. */
void TogglePort(tMenuItemWindow&) {
  tSerialPortSettings ports = kSerialPortSettings.Load();
  ports.SetRadar(ports.port2.radar ? &tSerialPortSettings::port2 : &tSerialPortSettings::port1,
                 !ports.HasRadar());
  kSerialPortSettings.Save(ports);
  kSerialPortSettings.Commit();
}

constexpr tMenuItem Level(int id, const char* title, const char* help, tWindowKey dialog) {
  return {.id = id,
          .title = title,
          .help = help,
          .kind = Dialog,
          .closesMenus = true,
          .opens = dialog,
          .isGreyed = IsDemo};
}

constexpr tMenuItem kItems[] = {
    {.id = kEnableRadarPortItem,
     .title = "Enable Radar Port",
     .help = "Turn the radar port on or off.",
     .kind = Check,
     .run = TogglePort,
     .isChecked = [] { return kSerialPortSettings.Load().HasRadar(); }},
    Level(kSeaClutterItem, "Anti-Sea Clutter (STC)", "Adjust the Anti-Sea Clutter Level.",
          kSeaClutterDialog),
    Level(kRainClutterItem, "Anti-Rain Clutter (FTC)", "Adjust the Anti-Rain Clutter Level.",
          kRainClutterDialog),
    Level(kRadarGainItem, "Gain", "Adjust the Gain Level.", kRadarGainDialog),
    Level(kRadarFeaturesItem, "Radar Features", "Adjust special radar features.",
          kRadarFeaturesDialog),
    Level(kInterferenceRejectionItem, "Interference Rejection",
          "Adjust the Interference Rejection Level.", kInterferenceRejectionDialog),
    Level(kRadarRangeItem, "Radar Range", "Adjust the Radar range.", kRadarRangeDialog),
    {.id = kClearRadarTrailsItem,
     .title = "Clear Radar Trails",
     .help = "Use to clear radar trails.",
     .run = ClearTrails,
     .isGreyed = IsDemo},
    {.id = kAdjustRadarPpiOffsetItem,
     .title = "Adjust Radar PPI Offset",
     .help = "Adjusts the vertical and horizontal offset of the PPI.",
     .kind = Dialog,
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { SetRadarPageMode(tRadarPageMode::MovePicture); },
     .isGreyed = IsDemo},
    {.id = kRecenterRadarPpiItem,
     .title = "Recenter Radar PPI",
     .help = "Sets the vertical and horizontal offset back to zero.",
     .run = [](tMenuItemWindow&) { CentreRadarPicture(); },
     .isGreyed = IsDemo},
    Level(kRadarAlarmsItem, "Radar Alarms", "Set up the radar alarms.", kRadarAlarmsDialog),
    Level(kLogRadarDataItem, "Log Radar Data", "Record the radar data to a file for playback.",
          kRadarLogDialog),
    Level(kRadarSimulatorItem, "Radar Simulator", "Playback previously recorded radar data.",
          kRadarSimulatorDialog),
    Level(kEchoTrailIntervalItem, "Echo Trail Interval", "Set the radar echo trail interval.",
          kEchoTrailDialog),
    {.id = kRadarEchoExpansionItem,
     .title = "Radar Echo Expansion",
     .help = "Stretch the length of the radar echoes.",
     .kind = Check,
     .run = ToggleSetting<kRadarInstallation, &tRadarInstallation::echoExpansion>,
     .isChecked = IsSettingOn<kRadarInstallation, &tRadarInstallation::echoExpansion>,
     .isGreyed = IsDemo},
    {.id = kRadarInformationItem,
     .title = "Radar Information",
     .help = "Display information about the radar (such as model type, software version...)",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kRadarInfoDialog},
    {.id = kRadarSetupItem,
     .title = "Radar Setup",
     .help = "Setup basic radar settings.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kRadarSetupDialog},
    {.id = kRadarPowerItem,
     .title = "Radar Power",
     .help = "Turn the radar power on or off.",
     .run = AskForPower,
     .isGreyed = IsDemo},
};

}  // namespace

void AddRadarItems() { AddMenuItems(kItems); }
