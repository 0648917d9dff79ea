#include "nav/gps_items.h"

#include "core/text/translate.h"
#include "core/trace.h"
#include "kernel/host/device_model.h"
#include "nav/gps/gps.h"
#include "nav/navigator/navigator.h"
#include "nav/present.h"
#include "services/sensors/network_state.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/setting_switch.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/timers.h"
#include "userdata/settings/water_sensors.h"

namespace {

using enum tMenuItemKind;

bool HasBuiltInReceiver() { return GetModelGpsOption() == tGpsOption::BuiltIn; }

// ---- the receiver

void KeepGpsUpdate(const tGpsUpdate& update) {
  kGpsUpdate.Save(update);
  kGpsUpdate.Commit();
}

void SetUseWaas(bool on) {
  kUseWaas.Save({on});
  kUseWaas.Commit();
  // Corrections come all the time; without them the receiver may rest between fixes.
  KeepGpsUpdate(
      {.mode = on ? 0 : 2, .intervalMs = on ? 400 : 1000, .others = {1000, 1000, 2000000000, 10}});
}

void ToggleRequireWaas(tMenuItemWindow& item) {
  ToggleSetting<kWaasRequirement, &tWaasRequirement::isRequired>(item);
  if (!kWaasRequirement.Load().isRequired) return;
  if (!kUseWaas.Load().on) SetUseWaas(true);
  tGpsUpdate update = kGpsUpdate.Load();
  if (update.mode == 0) return;
  update.mode = 0;
  update.intervalMs = 1000;
  KeepGpsUpdate(update);
}

/** Lets the user show on the map where he is, and then leads him back to where he was. */
void InitialiseGps(tMenuItemWindow& item) {
  if (GPS().Mover() != tBoatMover::Receiver) {
    return ShowError(item, Tr("Cannot initialize the GPS while simulating."));
  }
  MenuServer().CloseAllMenus();
  const tDataStorageProxy store;
  tMapViewState map = kMapViewState.Load();
  map.mode = tMapMode::InitialiseGps;
  map.returnMode = store->GetCurrentMode();
  map.returnGroup = store->GetModeCurrentGroup(map.returnMode);
  map.savedCursorActive = map.cursorActive;
  map.savedCursor = map.cursor;
  map.savedCentre = map.centre;
  map.savedRange = map.range;
  kMapViewState.Save(map);
  tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  ShowNote(item, Tr("Move the cursor near your location and press the ENT key."), kReadingMs,
           Tr("Instructions"));
}

void SetLocalTime(tMenuItemWindow& item) {
  if (PresentNow().nav.fix.valid) return item.OpenDialog(kTimeSettingsDialog);
  DbgPrintf("NotLocked");
  ShowError(item, Tr("You must first acquire your position before you set your local time."));
}

// ---- the layout of the pages

template <class tChange>
void ChangeLayout(tChange change) {
  tPageLayoutSettings layout = kPageLayoutSettings.Load();
  change(layout);
  kPageLayoutSettings.Save(layout);
  OfferPages();
  tGroupManagerProxy().Start();
}

template <class T>
void StopPlaying(const tSettingsRecord<T>& simulator) {
  T played = simulator.Load();
  if (std::exchange(played.on, false)) simulator.Save(played);
}

void HideGps(tMenuItemWindow&) {
  // No page would show the way any more, and no menu end it or a simulator. One that stands in for a
  // device that the boat does not have goes on.
  Navigator().StopNavigation();
  if (kBoatSensors.Load().has[tWaterSensor::Sounder]) StopPlaying(kSonarSimulator);
  if (kSerialPortSettings.Load().HasRadar()) StopPlaying(kRadarSimulator);
  if (GPS().IsReceiverDataPresent()) GPS().LetMove(tBoatMover::Receiver);
  ChangeLayout([](tPageLayoutSettings& layout) { layout.gpsHidden = true; });
}
void ShowGps(tMenuItemWindow&) {
  ChangeLayout([](tPageLayoutSettings& layout) { layout.gpsHidden = false; });
}
void ToggleEasyMode(tMenuItemWindow&) {
  ChangeLayout([](tPageLayoutSettings& layout) { layout.easyMode = !layout.easyMode; });
}

/** On every unit: the submenu also has the alarms of the sonar and the network. */
constexpr tMenuItem kEverywhere[] = {
    {.id = kAlarmsItem,
     .title = "Alarms",
     .help = "Turn alarms on or off and change alarm thresholds.",
     .kind = Submenu,
     .submenu = kAlarmsMenu},
};

constexpr tMenuItem kItems[] = {
    {.id = kGpsAlarmsItem,
     .title = "GPS Alarms",
     .help = "Turn GPS alarms on or off and change alarm thresholds.",
     .kind = Dialog,
     .opens = kGpsAlarmsDialog},
    {.id = kGpsSetupItem,
     .title = "GPS Setup",
     .help = "Set the GPS receiver options.",
     .kind = Submenu,
     .submenu = kGpsMenu},
    {.id = kSunMoonCalculationsItem,
     .title = "Sun/Moon Calculations",
     .help = "Find the rising and setting time of the sun and moon.",
     .kind = Dialog,
     .opens = kSunMoonDialog},
    {.id = kInitializeGpsItem,
     .title = "Initialize GPS",
     .help = "Enter your position from the map for faster GPS satellite acquisition.",
     .run = InitialiseGps},
    {.id = kCoordinateSystemItem,
     .title = "Coordinate System",
     .help = "Select the coordinate system to use when displaying and entering position "
             "coordinates.",
     .kind = Dialog,
     .opens = kCoordinateSystemDialog},
    {.id = kGpsAutoSearchItem,
     .title = "GPS Auto Search",
     .help = "Automatically find the satellites in view without using the last known position.",
     .question = "Perform GPS Auto-Search?",
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { GPS().StartAutoSearch(); },
     .isListed = HasBuiltInReceiver},
    {.id = kUseWaasEgnosItem,
     .title = "Use WAAS/EGNOS",
     .help = "Enables usage of the WAAS and EGNOSS satellites for more accurate position fixes.",
     .kind = Check,
     .run = [](tMenuItemWindow&) { SetUseWaas(!kUseWaas.Load().on); },
     .isChecked = IsSettingOn<kUseWaas, &tUseWaas::on>},
    {.id = kDatumSelectionItem,
     .title = "Datum Selection",
     .help = "Select the datum to use when displaying and entering position coordinates.",
     .kind = Dialog,
     .opens = kMapDatumDialog},
    {.id = kSetLocalTimeItem,
     .title = "Set Local Time",
     .help = "Set the time for your local time zone.",
     .kind = Dialog,
     .run = SetLocalTime},
    {.id = kCommunicationsPortItem,
     .title = "Communications Port",
     .help = "Configure a communications port to send or receive data.",
     .kind = Dialog,
     .opens = kCommPortsDialog},
    {.id = kGpsSimulatorItem,
     .title = "GPS Simulator",
     .help = "Produce a simulated GPS position.",
     .kind = Dialog,
     .opens = kGpsSimulatorDialog},
    {.id = kTripCalculatorItem,
     .title = "Trip Calculator",
     .help = "Shows trip status and statistics.",
     .kind = Dialog,
     .opens = kTripCalculatorDialog},
    {.id = kTimersItem,
     .title = "Timers",
     .help = "Up timer, down timer, and clock alarm dialogs.",
     .kind = Submenu,
     .submenu = kTimersMenu,
     .isListed = [] { return ShowsGpsFeatures() || kAlarmClock.Load().on; }},
    {.id = kUpTimerItem,
     .title = "Up Timer",
     .help = "Setup the up timer and view its status.",
     .kind = Dialog,
     .opens = kUpTimerDialog},
    {.id = kDownTimerItem,
     .title = "Down Timer",
     .help = "Setup the down timer and view its status.",
     .kind = Dialog,
     .opens = kDownTimerDialog},
    {.id = kDgpsStatusItem,
     .title = "DGPS Status",
     .help = "View the differential GPS status information.",
     .kind = Dialog,
     .opens = kDgpsStatusDialog,
     .isListed = HasBuiltInReceiver},
    {.id = kAlarmClockItem,
     .title = "Alarm Clock",
     .help = "Setup the alarm clock.",
     .kind = Dialog,
     .opens = kAlarmClockDialog},
    {.id = kRequireWaasItem,
     .title = "Require WAAS",
     .help = "Require WAAS for a valid position.",
     .kind = Check,
     .run = ToggleRequireWaas,
     .isChecked = IsSettingOn<kWaasRequirement, &tWaasRequirement::isRequired>},
    {.id = kUnitsItem,
     .title = "Units of Measure",
     .help = "Change the depth, speed, distance, or temperature units.",
     .kind = Dialog,
     .opens = kUnitsDialog},
    {.id = kEasyModeItem,
     .title = "Easy Mode",
     .help = "Easy mode shows only most commonly used features to simplify the interface.",
     .question = "Are you sure you want to turn on easy mode?",
     .closesMenus = true,
     .run = ToggleEasyMode},
    {.id = kAdvancedModeItem,
     .title = "Advanced Mode",
     .help = "Easy mode shows only most commonly used features to simplify the interface.",
     .question = "Are you sure you want to enter advanced mode?",
     .closesMenus = true,
     .run = ToggleEasyMode},
    {.id = kTrackSmoothingItem,
     .title = "Track Smoothing",
     .help = "Prevents track from changing rapidly at slow speeds.",
     .kind = Check,
     .run = ToggleSetting<kTrackSmoothing, &tTrackSmoothing::on>,
     .isChecked = IsSettingOn<kTrackSmoothing, &tTrackSmoothing::on>},
    {.id = kPowerSavingItem,
     .title = "Power Saving",
     .help = "Configures power saving mode to extend battery life.",
     .kind = Dialog,
     .opens = kPowerSavingDialog},
    {.id = kUtilitiesItem,
     .title = "Utilities",
     .help = "Sun/Moon calculator, trip calculator, and timers",
     .kind = Submenu,
     .submenu = kUtilitiesMenu},
    {.id = kShowWaasAlarmItem,
     .title = "Show WAAS Alarm",
     .help = "When enabled, the WAAS Acquired and WAAS Lost alarms are shown",
     .kind = Check,
     .run = ToggleSetting<kWaasAlarms, &tWaasAlarms::on>,
     .isChecked = IsSettingOn<kWaasAlarms, &tWaasAlarms::on>},
    {.id = kSecondCoordinateSystemItem,
     .title = "Coordinate System 2",
     .help = "Select the alternate coordinate system to use when displaying position coordinates.",
     .kind = Dialog,
     .opens = kSecondCoordinateSystemDialog},
    {.id = kAutoGpsSelectionItem,
     .title = "Auto GPS Selection",
     .help = "Automatically selects the GPS with the lowest Position Error.",
     .kind = Check,
     .run = ToggleSetting<kAutoGpsSelection, &tAutoGpsSelection::on>,
     .isChecked = IsSettingOn<kAutoGpsSelection, &tAutoGpsSelection::on>,
     .isListed = [] { return NetworkState().GpsReceivers() > 1; }},
};

/** For units that have both, so that one may be put away. */
constexpr tMenuItem kLayoutItems[] = {
    {.id = kHideGpsFeaturesItem,
     .title = "Hide GPS Features",
     .help = "Don't show any GPS and mapping related pages and menu items. Operate as a sonar unit "
             "only.",
     .closesMenus = true,
     .run = HideGps,
     // The anchor's alarm would end with it. Its own check box says so.
     .isGreyed = [] { return kNavDestination.Load().IsAtAnchor(); }},
    {.id = kShowGpsFeaturesItem,
     .title = "Show GPS Features",
     .help = "Show GPS and mapping related pages and menu items in addition to all sonar features.",
     .closesMenus = true,
     .run = ShowGps},
};

}  // namespace

void AddGpsItems() {
  AddMenuItems(kEverywhere);
  AddMenuItems(kItems, ModelHasGps);
  AddMenuItems(kLayoutItems, [] { return ModelHasGps() && ModelHasSonar(); });
}
