#include "map/plotter/map_items.h"

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "map/plotter/shown_map.h"
#include "nav/map_search.h"
#include "nav/navigator/navigator.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/menus/setting_switch.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_modes.h"

namespace {

using enum tMenuItemKind;

// ---- switches of a map window; both follow the one in use when the user wants it so

struct tOptions {
  static tMapOptions Load(int window) { return LoadMapOptions(window); }
  static void Save(int window, const tMapOptions& options) { SaveMapOptions(window, options); }
};
struct tLayers {
  static tMapLayers Load(int window) { return kMapLayers.Load(window); }
  static void Save(int window, const tMapLayers& layers) { kMapLayers.Save(layers, window); }
};

template <class tRecord, auto field>
void Set(int window, bool on) {
  auto settings = tRecord::Load(window);
  settings.*field = on;
  tRecord::Save(window, settings);
}

template <class tRecord, auto field>
bool IsOn() {
  return tRecord::Load(ShownMap().window).*field;
}

template <class tRecord, auto field>
void Toggle(tMenuItemWindow&) {
  const bool on = !IsOn<tRecord, field>();
  const bool both = kChangeBothMaps.Load().on;
  for (int window = 0; window < kMapWindows; ++window) {
    if (both || window == ShownMap().window) Set<tRecord, field>(window, on);
  }
  Shell().NotifyDisplaySettingsChanged();
}

void TogglePopupInformation(tMenuItemWindow&) {
  const bool on = !IsOn<tOptions, &tMapOptions::popupInformation>();
  for (int window = 0; window < kMapWindows; ++window) {
    Set<tOptions, &tMapOptions::popupInformation>(window, on);
  }
  Shell().NotifyDisplaySettingsChanged();
}

// ---- what the cursor is for

tMapMode Mode() { return kMapViewState.Load(ShownMap().window).mode; }

/** Another mode would leave the screen that has the map waiting for ever. */
bool IsBorrowed() { return TraitsOf(Mode()).IsBorrowed(); }

bool CannotGoToCursor() {
  const bool isForPlace = Mode() == tMapMode::FindWaypoint || Mode() == tMapMode::SelectPosition;
  return !ShownMap().cursorShown || (IsBorrowed() && !isForPlace);
}

void GoToCursor(tMenuItemWindow&) {
  Navigator().GoToCursor(tLatLon(ShownMap().cursor));
  Shell().NotifyDisplaySettingsChanged();
}

void FindDistance(tMenuItemWindow&) {
  tMapViewState map = kMapViewState.Load(ShownMap().window);
  map.mode = tMapMode::FindDistance;
  map.originPicked = false;
  kMapViewState.Save(map, ShownMap().window);
  Shell().NotifyDisplaySettingsChanged();
}

/** Selects the other one of a group's first two pages, of which one is a map. */
void ToggleActiveMap(tMenuItemWindow& item) {
  const tShownGroup shown = ShownGroup();
  const tDataStorageProxy store;
  int map = kNoItem;
  for (int i = 1; i >= 0; --i) {
    const auto page = store->GetGroupWindow(shown.mode, shown.group, i);
    if (page && (page->key == kMapPage || page->key == kSecondMapPage)) map = i;
  }
  if (map == kNoItem || shown.pages < 2) return;
  const bool wasMap = store->GetGroupCurrentWindow(shown.mode, shown.group) == map;
  store->SetGroupCurrentWindow(shown.mode, shown.group, wasMap ? 1 - map : map);
  tGroupManagerProxy().SelectModeGroup(shown.mode, shown.group);
  ShowNote(item,
           wasMap ? Tr("The lower window is now the selected window.")
                  : Tr("The upper window is now the selected window."),
           kReadingMs);
}

constexpr tMenuItem kItems[] = {
    {.id = kGoToCursorItem,
     .title = "Go To Cursor",
     .help = "Navigate to the current cursor position.",
     .closesMenus = true,
     .run = GoToCursor,
     .isGreyed = CannotGoToCursor},
    {.id = kChangeBothMapsItem,
     .title = "Change Both Maps",
     .help = "Check to apply changes to all maps.",
     .kind = Check,
     .run = ToggleSetting<kChangeBothMaps, &tChangeBothMaps::on>,
     .isChecked = IsSettingOn<kChangeBothMaps, &tChangeBothMaps::on>},
    {.id = kMapOrientationItem,
     .title = "Map Orientation",
     .help = "Select the direction the map should face.",
     .kind = Dialog,
     .opens = kMapOrientationDialog},
    {.id = kAutoZoomItem,
     .title = "Auto Zoom",
     .help = "Automatically set the zoom range to keep your destination in view.",
     .kind = Check,
     .run = Toggle<tOptions, &tMapOptions::autoZoom>,
     .isChecked = IsOn<tOptions, &tMapOptions::autoZoom>},
    {.id = kViewDestinationItem,
     .title = "View Destination",
     .help = "Keeps the next destination centered on the map.",
     .kind = Check,
     .run = Toggle<tOptions, &tMapOptions::viewDestination>,
     .isChecked = IsOn<tOptions, &tMapOptions::viewDestination>,
     .isGreyed = [] { return !Navigator().HasLeg(); }},
    {.id = kRangeRingsItem,
     .title = "Range Rings",
     .help = "Show rings of equal distance from your position.",
     .kind = Check,
     .run = Toggle<tOptions, &tMapOptions::rangeRings>,
     .isChecked = IsOn<tOptions, &tMapOptions::rangeRings>},
    {.id = kLatLonGridLinesItem,
     .title = "Lat/Lon Grid Lines",
     .help = "Show latitude and longitude grid lines on the map.",
     .kind = Check,
     .run = Toggle<tLayers, &tMapLayers::grid>,
     .isChecked = IsOn<tLayers, &tMapLayers::grid>},
    {.id = kFindDistanceItem,
     .title = "Find Distance",
     .help = "Find distances with the cursor.",
     .closesMenus = true,
     .run = FindDistance,
     .isGreyed = IsBorrowed},
    {.id = kRecentFindsItem,
     .title = "Recent Finds",
     .help = "Find destination that was recently searched for",
     .kind = Dialog,
     .opens = kFindByNearestDialog,
     .isGreyed = IsBorrowed},
    {.id = kMapCategoriesDrawnItem,
     .title = "Map Categories Drawn",
     .help = "Specify which categories of map data should be drawn.",
     .kind = Dialog,
     .opens = kMapCategoriesDialog},
    {.id = kFindStreetsItem,
     .title = "Find Streets",
     .help = "Find streets and intersections on the map.",
     .kind = Dialog,
     .opens = kFindStreetsDialog,
     .isGreyed = [] { return IsBorrowed() || !MapSearch().HasStreets(); }},
    {.id = kMapDataItem,
     .title = "Map Data",
     .help = "Turn the map data, thalassor maps, and map boundaries on or off.",
     .kind = Dialog,
     .opens = kMapDataDialog},
    {.id = kPopupMapInformationItem,
     .title = "Popup Map Information",
     .help = "Show information about the selected map feature in a box overlaid on the map.",
     .kind = Check,
     .run = TogglePopupInformation,
     .isChecked = IsOn<tOptions, &tMapOptions::popupInformation>},
    {.id = kFindAddressItem,
     .title = "Find Address",
     .help = "Enter an address to find it on the map.",
     .kind = Dialog,
     .opens = kFindAddressDialog,
     .isGreyed = [] { return IsBorrowed() || !MapSearch().HasAddresses(); }},
    {.id = kMapPlacesItem,
     .title = "Map Places",
     .help = "Find information about places shown on the map.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kFindCategoryDialog},
    {.id = kHighwayExitsItem,
     .title = "Highway Exits",
     .help = "Find information about highway exits.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kFindExitDialog,
     .isGreyed = IsBorrowed},
    {.id = kSecondGoToCursorItem,
     .title = "Go To Cursor",
     .help = "Navigate to the current cursor position."},
    {.id = kSelectedObjectItem,
     .title = "Selected Item",
     .help = "Displays information about the selected item.",
     .closesMenus = true,
     .run = [](tMenuItemWindow&) { System().PostEvent(kSelectedItemEvent); }},
    {.id = kToggleActiveMapItem,
     .title = "Toggle Active Map",
     .help = "Switches which map the cursor and zoom keys act upon.",
     .closesMenus = true,
     .run = ToggleActiveMap},
    {.id = kEnableAerovaneItem,
     .title = "Enable Aerovane",
     .help = "Changes the unit mode of operation from Land Navigation to Aviation Mode."},
    {.id = kDisableAerovaneItem,
     .title = "Disable Aerovane",
     .help = "Changes the unit mode of operation from Aviation Mode to Land Navigation."},
    {.id = kCompassOrientationItem,
     .title = "Compass Orientation",
     .help = "Select the direction the compass should face.",
     .kind = Dialog,
     .opens = kMapOrientationDialog},
    {.id = kShowCompassItem,
     .title = "Show Compass",
     .help = "Show the compass window",
     .kind = Dialog},
    {.id = kShowNavSteerItem,
     .title = "Show Nav Steer",
     .help = "Show the navigational steer window",
     .kind = Dialog},
    {.id = kShowMapItem, .title = "Show Map", .help = "Show the map window", .kind = Dialog},
    {.id = kShowDigitalDataItem,
     .title = "Show Digital Data",
     .help = "Show the digital data window",
     .kind = Dialog},
    {.id = kCompassOverlayItem,
     .title = "Compass Overlay",
     .help = "Turns on and off the compass overlay on the map.",
     .kind = Check,
     .run = Toggle<tOptions, &tMapOptions::compassOverlay>,
     .isChecked = IsOn<tOptions, &tMapOptions::compassOverlay>},
};

}  // namespace

void AddMapItems() { AddMenuItems(kItems, ModelHasGps); }
