#include "nav/route_items.h"

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "nav/gps/gps.h"
#include "nav/home_route.h"
#include "nav/map_search.h"
#include "nav/navigator/navigator.h"
#include "nav/store_error.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tMenuItemKind;

void PlanRoutes(tMenuItemWindow& item) {
  if (!kDemoModeSetting.Load().on) return item.OpenDialog(kRoutesDialog);
  ShowError(item, Tr("Cannot plan routes in Demo Mode.") + "\n\n" +
                      Tr("To exit Demo Mode, connect a transducer or GPS module to the unit."));
}

/** The navigator lets go of routes and waypoints before they are gone. */
void DeleteAllWaypoints(tMenuItemWindow&) {
  const tDataStorageProxy store;
  Navigator().OnAllRoutesDeleted();
  store->DeleteAllRoutes();
  Navigator().OnAllWaypointsDeleted();
  store->DeleteAllWaypoints();
  System().PostEvent(kUserDataEvent);
}

/** Recording goes on with a new trail; when it is off there is none. */
void ClearTrail(tMenuItemWindow&) {
  const tActiveTrail trail = kActiveTrail.Load();
  if (trail.id != kNoItem) tDataStorageProxy()->DeleteTrail(trail.id);
  kActiveTrail.Save({});
  System().PostEvent(kUserDataEvent);
}

// ---- the way back along the trail

void GoHome(tMenuItemWindow& item) {
  if (!MapSearch().RequestTrailRoute(kActiveTrail.Load().id, RoomForHomeRoute())) {
    return ShowError(item, Tr("The search could not be started."));
  }
  ShowNote(item, Tr("Creating a route from the trail. Please wait."), kUntilKey, Tr("Working..."));
}

void ShowRouteError(tMenuItemWindow& item, tStoreResult result, tStoredItem what) {
  if (result != kStored) ShowError(item, StoreErrorText(result, what));
}

void OnTrailRoute(tMenuItemWindow& item) {
  const auto points = MapSearch().TakeTrailRoute();
  Shell().CloseWindow(tMessageBox::kKey);
  MenuServer().CloseAllMenus();
  const tStoredRoute stored = StoreHomeRoute(points, GPS().Utc());
  ShowRouteError(item, stored.routeResult, tStoredItem::Route);
  ShowRouteError(item, stored.pointResult, tStoredItem::Waypoint);
  if (stored.route == kNoItem) return;
  Navigator().FollowRoute({.route = stored.route, .findNearest = true});
  Shell().NotifyDisplaySettingsChanged();
}

constexpr tMenuItem kItems[] = {
    {.id = kRoutePlanningItem,
     .title = "Route Planning",
     .help = "Plan, view, or navigate a route.",
     .kind = Dialog,
     .run = PlanRoutes},
    {.id = kCancelNavigationItem,
     .title = "Cancel Navigation",
     .help = "Cancels go to cursor, go to waypoint, or route navigation.",
     .question = "Are you sure you want to cancel navigation?",
     .closesMenus = true,
     .run =
         [](tMenuItemWindow&) {
           Navigator().StopNavigation();
           Shell().NotifyDisplaySettingsChanged();
         },
     // The anchor's alarm would end with it. Its own check box says so.
     .isGreyed = [] { return !Navigator().HasLeg() || kNavDestination.Load().isAnchor; }},
    {.id = kDeleteMyIconsItem,
     .title = "Delete My Icons",
     .help = "Delete all icons, delete icons from the map, or delete icons by type.",
     .kind = Dialog,
     .opens = kDeleteIconsDialog},
    {.id = kMyTrailsItem,
     .title = "My Trails",
     .help = "Show, create, and delete trails.",
     .kind = Dialog,
     .opens = kTrailsDialog},
    {.id = kDeleteAllMyWaypointsItem,
     .title = "Delete All My Waypoints",
     .help = "Delete all the saved user waypoints and routes.",
     .question = "Delete all user waypoints and routes?",
     .run = DeleteAllWaypoints},
    {.id = kTransferMyDataItem,
     .title = "Transfer My Data",
     .help = "Load from or save to an MMC card or Hardrive your waypoints, routes, trails, and "
             "icons.",
     .kind = Dialog,
     .opens = kTransferDataDialog},
    {.id = kMyWaypointsItem,
     .title = "My Waypoints",
     .help = "Find information about waypoints stored by the user.",
     .kind = Dialog,
     .closesMenus = true,
     .opens = kFindByDialog},
    {.id = kClearTrailItem,
     .title = "Clear Trail",
     .help = "Clears all the points stored in the plot trail.",
     .question = "Clear all trail points?",
     .run = ClearTrail},
    {.id = kNavigateTrailItem,
     .title = "Navigate Trail",
     .help = "Sets up navigation back to the start of the current trail.",
     .run = GoHome,
     .event = kTrailRouteEvent,
     .onEvent = OnTrailRoute},
    {.id = kTidesInformationItem,
     .title = "Tides Information",
     .help = "Shows tide information",
     .kind = Dialog,
     .opens = kTideStationDialog},
    {.id = kCurrentsInformationItem,
     .title = "Currents Information",
     .help = "Shows currents information",
     .kind = Dialog,
     .opens = kCurrentStationDialog},
    {.id = kActiveRouteItem,
     .title = "Active Route",
     .help = "Brings up the current route screen.",
     .opens = kEditRouteDialog,
     .isGreyed = [] { return !Navigator().FollowsRoute(); },
     .isListed = [] { return Navigator().FollowsRoute(); }},
};

}  // namespace

void AddRouteItems() { AddMenuItems(kItems, ModelHasGps); }
