#include "dialogs/nav/waypoints/destination_item.h"

#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "kernel/host/device_model.h"
#include "map/database/info_record.h"
#include "map/database/road_names.h"
#include "map/plotter/cursor_search.h"
#include "nav/navigator/navigator.h"
#include "ui/shell/menus/menu_item.h"
#include "ui/shell/menus/menu_item_window.h"
#include "ui/toolkit/menu_item_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"

namespace {

/** kNoItem when the unit is going to anything else. */
int StoredTarget(const tNavDestination& destination) {
  if (destination.isRoute) {
    return tDataStorageProxy()->GetRoutePoint(destination.routeId, destination.legIndex);
  }
  const bool isWaypoint = destination.isGoto && destination.targetKind == tTargetKind::Waypoint;
  return isWaypoint ? destination.targetWaypoint : kNoItem;
}

/** Makes an object of the maps one of the user's waypoints, once. What follows the first line of its
 *  name is the comment. */
int SaveAsWaypoint(tWindow& owner, const tAT5InfoRecord& object) {
  tWaypoint waypoint = NewWaypoint(object.position);
  waypoint.name = object.name;
  if (const int lineEnd = object.name.Find('\n'); lineEnd >= 0) {
    waypoint.comment = object.name.Mid(lineEnd + 1, object.name.Length() - 1);
    waypoint.name.Truncate(lineEnd);
    waypoint.name.TrimRight();
  }
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const int id = store->GetWaypointAt(i);
    const auto saved = store->GetWaypoint(id);
    if (saved && saved->kind == tWaypointKind::User && saved->position == waypoint.position &&
        saved->name == waypoint.name) {
      return id;
    }
  }
  return AddUserWaypoint(owner, waypoint);
}

void TellOfDestination(tMenuItemWindow& item) {
  const tNavDestination destination = kNavDestination.Load();
  int id = StoredTarget(destination);
  const auto stored = tDataStorageProxy()->GetWaypoint(id);
  if (!stored || stored->kind == tWaypointKind::MapObject) {
    const tRecentFind place{InOneLine(destination.name),
                            stored ? stored->position : tMercatorPoint(destination.legTo)};
    const tSharedHandle object = CursorSearch().FindMapObject(place.position, place.name);
    if (!InfoOf(object)) return OpenWaypointInfo(item, {.place = place});
    id = SaveAsWaypoint(item, *InfoOf(object));
  }
  if (id != kNoItem) OpenWaypointInfo(item, {.waypoint = id});
}

constexpr tMenuItem kItems[] = {
    {.id = kDestinationItem,
     .title = "Destination",
     .help = "Displays information about the current destination.",
     .run = TellOfDestination,
     .isGreyed = [] { return !Navigator().HasLeg(); }},
};

}  // namespace

void AddDestinationItem() { AddMenuItems(kItems, ModelHasGps); }
