#include "nav/delete_route.h"

#include <algorithm>
#include <vector>

#include "core/text/translate.h"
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

std::vector<int> RoutesNamed(std::string_view english) {
  const tDataStorageProxy store;
  std::vector<tString> names = {Tr(english)};  // a language file may have another
  for (int i = 0; i < kBuiltInLanguages; ++i) names.push_back(Tr(english, tLanguage(i)));
  std::vector<int> routes;
  for (int i = 0; i < store->GetRouteCount(); ++i) {
    const int route = store->GetRouteAt(i);
    if (std::ranges::count(names, store->GetRouteName(route)) > 0) routes.push_back(route);
  }
  return routes;
}

void DeleteRoutesNamed(std::string_view english, int except) {
  for (const int route : RoutesNamed(english)) {
    if (route != except) DeleteRoute(route);
  }
}
