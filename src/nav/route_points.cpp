#include "nav/route_points.h"

#include "core/text/number_text.h"
#include "nav/navigator/navigator.h"
#include "nav/route_numbers.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/user_symbols.h"

tStoreResult InsertIntoRoute(int route, int index, int waypoint) {
  const tDataStorageProxy store;
  const tStoreResult result = store->InsertRoutePoint(route, index, waypoint);
  if (result != kStored) {
    store->FreeWaypoint(waypoint);
    return result;
  }
  Navigator().OnRoutePointInserted(route, index);
  RenumberRouteWaypoints(route);
  return kStored;
}

void RemoveFromRoute(int route, int index) {
  const tDataStorageProxy store;
  const int waypoint = store->GetRoutePoint(route, index);
  store->DeleteRoutePoint(route, index);
  Navigator().OnRoutePointDeleted(route, index);
  store->SaveRoute(route);
  if (store->FreeWaypoint(waypoint)) Navigator().OnWaypointDeleted(waypoint);
  RenumberRouteWaypoints(route);
}

void DeleteWaypointEverywhere(int waypoint) {
  const tDataStorageProxy store;
  for (int i = store->GetRouteCount() - 1; i >= 0; --i) {
    const int route = store->GetRouteAt(i);
    for (int index = store->GetRoutePointCount(route) - 1; index >= 0; --index) {
      if (store->GetRoutePoint(route, index) == waypoint) RemoveFromRoute(route, index);
    }
  }
  Navigator().OnWaypointDeleted(waypoint);
  store->DeleteWaypoint(waypoint);
}

tPlaceInRoute::tPlaceInRoute(int route, int index) : route(route) {
  const tDataStorageProxy store;
  for (int i = 0; i < index; ++i) before.push_back(store->GetRoutePoint(route, i));
}

int tPlaceInRoute::Index() const {
  const tDataStorageProxy store;
  int index = 0;
  for (const int waypoint : before) {
    if (index < store->GetRoutePointCount(route) && store->GetRoutePoint(route, index) == waypoint)
      ++index;
  }
  return index;
}

tStoredRoute StoreRoute(const tString& name, std::span<const tMercatorPoint> points,
                        std::int32_t time) {
  tStoredRoute stored;
  if (points.empty()) return stored;
  const tDataStorageProxy store;
  stored.routeResult = store->AddRoute(stored.route);
  if (stored.routeResult != kStored) return {.routeResult = stored.routeResult};
  store->SetRouteName(stored.route, store->GetFreeRouteName(name));

  int place = 0;
  for (const tMercatorPoint& point : points) {
    tWaypoint waypoint;
    waypoint.position = point;
    waypoint.name = "(" + IntText(place + 1) + ")";
    waypoint.time = time;
    waypoint.symbol = kRoutePointSymbol;
    waypoint.kind = tWaypointKind::RoutePoint;
    int id = kNoItem;
    stored.pointResult = store->AddWaypoint(waypoint, id);
    if (stored.pointResult == kStored) {
      stored.pointResult = store->InsertRoutePoint(stored.route, place, id);
      if (stored.pointResult != kStored) store->DeleteWaypoint(id);
    }
    if (stored.pointResult != kStored) break;
    ++place;
  }
  if (place == 0) {
    store->DeleteRoute(stored.route);
    stored.route = kNoItem;
  }
  return stored;
}
