#include "nav/home_route.h"

#include <ranges>
#include <string>

#include "core/text/translate.h"
#include "nav/delete_route.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr std::uint16_t kPointSymbol = 10043;

tString Name() { return Tr("(Home)"); }

}  // namespace

void tHomeRoute::DeleteOld() { DeleteRoutes(Name()); }

tHomeRoute::tStored tHomeRoute::Store(std::span<const tMercatorPoint> points, std::int32_t time) {
  tStored stored;
  if (points.empty()) return stored;
  const tDataStorageProxy store;
  stored.routeResult = store->AddRoute(stored.route);
  if (stored.routeResult != kStored) return {.routeResult = stored.routeResult};
  store->SetRouteName(stored.route, Name());

  int place = 0;
  for (const tMercatorPoint& point : std::views::reverse(points)) {
    tWaypoint waypoint;
    waypoint.position = point;
    waypoint.name = "(" + std::to_string(place + 1) + ")";
    waypoint.time = time;
    waypoint.symbol = kPointSymbol;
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
