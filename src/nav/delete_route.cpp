#include "nav/delete_route.h"

#include <vector>

#include "nav/navigator/navigator.h"
#include "userdata/data_storage_proxy.h"

void DeleteRoute(int route) {
  const tDataStorageProxy store;
  std::vector<int> points;
  for (int i = 0; i < store->GetRoutePointCount(route); ++i) {
    points.push_back(store->GetRoutePoint(route, i));
  }
  Navigator().OnRouteDeleted(route);
  store->DeleteRoute(route);
  for (const int point : points) {
    if (store->FreeWaypoint(point)) Navigator().OnWaypointDeleted(point);
  }
}

void DeleteRoutes(const tString& name, int except) {
  const tDataStorageProxy store;
  for (int i = store->GetRouteCount() - 1; i >= 0; --i) {
    const int route = store->GetRouteAt(i);
    if (route != except && store->GetRouteName(route) == name) DeleteRoute(route);
  }
}
