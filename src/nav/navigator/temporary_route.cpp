#include "nav/navigator/temporary_route.h"

#include "core/text/translate.h"
#include "nav/delete_route.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** The waypoint that stands for the destination. What is none yet becomes one for this route. */
tStoreResult FindDestination(const tNavDestination& destination, std::int32_t time, int& id) {
  const tDataStorageProxy store;
  id = destination.targetWaypoint;
  const bool isWaypoint = destination.isGoto && destination.targetKind == tTargetKind::Waypoint;
  if (isWaypoint && store->GetWaypoint(id)) return kStored;
  const bool isObject = destination.isGoto && destination.targetKind == tTargetKind::MapObject;
  tWaypoint place;
  place.position = tMercatorPoint(destination.legTo);
  place.name = destination.name;
  place.time = time;
  place.kind = isObject ? tWaypointKind::MapObject : tWaypointKind::RoutePoint;
  return store->AddWaypoint(place, id);
}

}  // namespace

tTemporaryRoute MakeTemporaryRoute(const tNavDestination& destination, int waypoint, bool isLast,
                                   std::int32_t time) {
  const tDataStorageProxy store;
  tTemporaryRoute made;
  made.result = store->AddRoute(made.route);
  if (made.result != kStored) return made;
  const auto put = [&](int point, int index) {
    if (made.result == kStored) made.result = store->InsertRoutePoint(made.route, index, point);
  };
  if (destination.isActive) {
    int target = kNoItem;
    made.result = FindDestination(destination, time, target);
    put(target, 0);
  }
  put(waypoint, isLast ? store->GetRoutePointCount(made.route) : 0);
  if (made.result == kStored) made.result = store->SetRouteName(made.route, Tr("Temporary Route"));
  if (made.result != kStored) {
    DeleteRoute(made.route);
    return {made.result};
  }
  DeleteRoutesNamed("Temporary Route", made.route);
  return made;
}
