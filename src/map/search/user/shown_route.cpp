#include "map/search/user/shown_route.h"

#include "map/database/map_database.h"
#include "map/plotter/plotter.h"
#include "map/search/objects/map_object.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** Of two tasks that update at once, the one that looked last stores last. */
tMutex& UpdateMutex() {
  static tMutex& mutex = *new tMutex(tLockRank::SearchBridge);
  return mutex;
}

}  // namespace

tShownRoute::tShownRoute(int window) {
  const tMapViewState view = kMapViewState.Load(window);
  const tNavDestination destination = kNavDestination.Load();
  if (view.mode == tMapMode::FindWaypoint) {
    isHidden = true;
  } else if (view.mode == tMapMode::PlanRoute || view.mode == tMapMode::ViewRoute) {
    route = view.route;
  } else if (destination.isActive && destination.isRoute) {
    route = destination.routeId;
  } else if (destination.isActive && destination.isGoto) {
    goTo = destination;
  }
}

std::vector<std::pair<int, tWaypoint>> tShownRoute::Points() const {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  std::vector<std::pair<int, tWaypoint>> points;
  for (int i = 0; i < store->GetRoutePointCount(route); ++i) {
    const int id = store->GetRoutePoint(route, i);
    if (const auto waypoint = store->GetWaypoint(id)) points.emplace_back(id, *waypoint);
  }
  return points;
}

bool UpdateRouteObjects() {
  const std::lock_guard lock(UpdateMutex());
  const tShownRoute shown(0);
  if (shown.isHidden) return false;
  std::vector<tSharedHandle> objects;
  std::vector<int> unmatched;
  for (const auto& [id, waypoint] : shown.Points()) {
    if (waypoint.kind != tWaypointKind::MapObject) continue;
    const tSharedHandle object = FindMapObjectAt(waypoint.position, waypoint.name);
    object ? objects.push_back(object) : unmatched.push_back(id);
  }
  if (shown.goTo && shown.goTo->targetKind == tTargetKind::MapObject) {
    const tSharedHandle object =
        FindMapObjectAt(tMercatorPoint(shown.goTo->legTo), shown.goTo->name);
    if (object) objects.push_back(object);
  }
  const bool hasAny = !objects.empty() || !unmatched.empty();
  const bool hadAny = !MapDatabase().RouteObjects().empty();
  MapDatabase().SetRouteObjects(std::move(objects));
  Plotter().SetRouteWaypoints(std::move(unmatched));
  return hasAny || hadAny;
}

void ResetMapViewModes() {
  const bool isEasy = kPageLayoutSettings.Load().easyMode;
  for (int window = 0; window < kMapViews; ++window) {
    tMapViewState view = kMapViewState.Load(window);
    if (view.mode == tMapMode::Normal && !(isEasy && view.cursorActive)) continue;
    if (view.mode != tMapMode::Normal) view.LeaveMode();
    if (isEasy) view.cursorActive = false;
    kMapViewState.Save(view, window);
  }
}
