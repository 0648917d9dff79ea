#include "sonar/sonar_items.h"

#include "kernel/host/device_model.h"
#include "services/sensors/sonar_member.h"
#include "sonar/page_settings.h"
#include "sonar/presets.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tMenuItemKind;

void ShowDepthCursor(tMenuItemWindow&) {
  tSonarChartViewState view = kSonarChartViewState.Load();
  view.cursorOn = true;
  kSonarChartViewState.Save(view);
  Shell().NotifyDisplaySettingsChanged();
  Shell().CloseAllMenus();
}

/** Both frequencies go by what the first has, also when they differed. */
void ToggleAutoSensitivity(tMenuItemWindow& item) {
  SetAutoSensitivity(!LoadOfPreset(kSonarFilters200kHz).autoSensitivity);
  CommitPreset();
  item.RequestFullRedraw();
}

void ToggleAutoRange(tMenuItemWindow&) {
  if (LoadOfPreset(kSonarRange).autoRange) {
    SwitchAutoRangeOff();
  } else {
    ChangeOfPreset(kSonarRange, [](tSonarRange& range) { range.autoRange = true; });
    ChangeOfPreset(kSonarFeatures, [](tSonarFeatures& now) { now.automaticChart = true; });
    CommitPreset();
  }
  Shell().NotifyDisplaySettingsChanged();
}

void ToggleChart(tMenuItemWindow&) {
  ChangeOfPreset(kSonarRange, [](tSonarRange& range) { range.sonarOn = !range.sonarOn; });
  CommitOfPreset(kSonarRange);
  Shell().NotifyDisplaySettingsChanged();
}

/** Also offered where no transducer can be plugged in. */
constexpr tMenuItem kSimulator[] = {{.id = kSonarSimulatorItem,
                                     .title = "Sonar Simulator",
                                     .help = "Scroll simulated data on the sonar chart.",
                                     .kind = Dialog,
                                     .closesMenus = true,
                                     .opens = kSonarSimulatorDialog}};

constexpr tMenuItem kItems[] = {
    {.id = kSetKeelOffsetItem,
     .title = "Set Keel Offset",
     .help = "Change the depth offset of the keel from the transducer.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kKeelOffsetDialog},
    {.id = kCalibrateWaterSpeedItem,
     .title = "Calibrate Water Speed",
     .help = "Calibrate the speed measurement.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kCalibrateSpeedDialog},
    {.id = kResetWaterDistanceItem,
     .title = "Reset Water Distance",
     .help = "Reset the log of distance traveled back to zero.",
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { SonarMember().ResetDistanceLog(); }},
    {.id = kSonarFeaturesItem,
     .title = "Sonar Features",
     .help = "Enable or disable sonar auto mode, depth sounding, or Fish ID.",
     .kind = Dialog,
     .opens = kSonarFeaturesDialog},
    {.id = kChartDataShownItem,
     .title = "Chart Data Shown",
     .help = "Change the sonar chart scrolling speed,  depth range, or information displayed.",
     .kind = Dialog,
     .opens = kChartDataShownDialog},
    {.id = kDepthCursorItem,
     .title = "Depth Cursor",
     .help = "Displays a cursor on the sonar chart which allows accurate depth measurements of "
             "sonar chart data.",
     .run = ShowDepthCursor},
    {.id = kSensitivityItem,
     .title = "Sensitivity",
     .help = "Set the threshold of sonar echos that are shown on the chart.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kSensitivityDialog},
    {.id = kAutoSensitivityItem,
     .title = "Auto Sensitivity",
     .help = "Automatically adjust the sensitivity based on depth.",
     .kind = Check,
     .run = ToggleAutoSensitivity,
     .isChecked = [] { return LoadOfPreset(kSonarFilters200kHz).autoSensitivity; }},
    {.id = kColorlineItem,
     .title = "Colorline",
     .help = "Adjust the threshold of sonar echos that are shown in color.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kColorlineDialog},
    {.id = kDepthRangeItem,
     .title = "Depth Range",
     .help = "Sets the depth range shown on the sonar chart.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kDepthRangeDialog},
    {.id = kAutoRangeItem,
     .title = "Auto Depth Range",
     .help =
         "Automatically sets the depth range shown on the sonar chart to always keep the bottom "
         "in view.",
     .kind = Check,
     .run = ToggleAutoRange,
     .isChecked = [] { return LoadOfPreset(kSonarRange).autoRange; }},
    {.id = kChartLimitsItem,
     .title = "Upper And Lower Limits",
     .help = "Set the upper and lower depth limits of the sonar chart.",
     .kind = Dialog,
     .opens = kChartLimitsDialog},
    {.id = kStopChartItem,
     .title = "Stop Chart",
     .help = "Stops the sonar chart from scrolling when checked.",
     .kind = Check,
     .run = ToggleChart,
     .isChecked = [] { return !LoadOfPreset(kSonarRange).sonarOn; }},
    {.id = kChartSpeedItem,
     .title = "Chart Speed",
     .help = "Sets the speed of the sonar chart scrolling.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kChartSpeedDialog},
    {.id = kSonarLogItem,
     .title = "Log Sonar Chart Data",
     .help = "Turns logging of sonar data on and off.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kSonarLogDialog},
    {.id = kSonarUnitsItem,
     .title = "Units of Measure",
     .help = "Change the depth, speed, distance, or temperature units.",
     .kind = Dialog,
     .opens = kUnitsDialog},
    {.id = kSonarAlarmsItem,
     .title = "Sonar Alarms",
     .help = "Turn sonar alarms on or off and change alarm thresholds.",
     .kind = Dialog,
     .opens = kSonarAlarmsDialog},
    {.id = kTransducerTypeItem,
     .title = "Transducer Type",
     .help = "Sets the type of transducer plugged into the unit.",
     .kind = Dialog,
     .opens = kTransducerTypeDialog,
     .isListed = [] { return GetModelSonarOption() == tSonarOption::DualFrequency; }},
    {.id = kSonarSetupItem,
     .title = "Sonar Setup",
     .help = "Set up and calibrate the sonar receiver and paddle wheel.",
     .kind = Submenu,
     .submenu = kSonarMenu},
    {.id = kPingSpeedItem,
     .title = "Ping Speed",
     .help = "Sets the rate at which the sonar pings are made.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kPingSpeedDialog},
    {.id = kFlasherOptionsItem,
     .title = "Flasher Options",
     .help = "Configure the flasher display options.",
     .kind = Dialog,
     .opens = kFlasherOptionsDialog},
};

}  // namespace

void AddSonarItems() {
  AddMenuItems(kSimulator);
  AddMenuItems(kItems, ModelHasSonar);
}
