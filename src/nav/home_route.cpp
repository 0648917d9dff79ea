#include "nav/home_route.h"

#include <vector>

#include "core/text/translate.h"
#include "nav/delete_route.h"
#include "userdata/data_storage_proxy.h"

int RoomForHomeRoute() {
  const tDataStorageProxy store;
  int room = store->GetWaypointLimit() - store->GetWaypointCount();
  for (const int route : RoutesNamed("(Home)")) {
    for (int i = 0; i < store->GetRoutePointCount(route); ++i) {
      const auto point = store->GetWaypoint(store->GetRoutePoint(route, i));
      if (point && point->kind != tWaypointKind::User) ++room;
    }
  }
  return room;
}

tStoredRoute StoreHomeRoute(std::span<const tMercatorPoint> points, std::int32_t time) {
  // The room of the old one may be needed.
  if (!points.empty()) DeleteRoutesNamed("(Home)");
  return StoreRoute(Tr("(Home)"), std::vector(points.rbegin(), points.rend()), time);
}
