#include "nav/route_numbers.h"

#include "core/text/number_text.h"
#include "nav/change_waypoint.h"
#include "userdata/data_storage_proxy.h"

void RenumberRouteWaypoints(int route) {
  const tDataStorageProxy store;
  const int count = store->GetRoutePointCount(route);
  const bool isReversed = store->GetRouteReversed(route);
  for (int i = 0; i < count; ++i) {
    const int id = store->GetRoutePoint(route, i);
    auto point = store->GetWaypoint(id);
    const tString name = "(" + IntText(isReversed ? count - i : i + 1) + ")";
    if (!point || !point->IsNumbered() || point->name == name) continue;
    point->name = name;
    ChangeWaypoint(id, *point);
  }
}
