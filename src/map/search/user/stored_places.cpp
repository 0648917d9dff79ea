#include "map/search/user/stored_places.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "map/search/leg.h"
#include "userdata/data_storage_proxy.h"

namespace {

std::optional<tLatLon> RoutePointAt(int route, int index) {
  const tDataStorageProxy store;
  const auto waypoint = store->GetWaypoint(store->GetRoutePoint(route, index));
  return waypoint ? std::optional(tLatLon(waypoint->position)) : std::nullopt;
}

}  // namespace

std::vector<tNameResult> FindNearestWaypoints(const tLatLon& position, int most) {
  const tDataStorageProxy store;
  std::vector<tNameResult> found;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    KernelSafePoint();
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    if (!waypoint || waypoint->kind != tWaypointKind::User) continue;
    const tLeg leg{position, tLatLon(waypoint->position)};
    found.push_back({waypoint->name, waypoint->symbol, id, float(leg.Nm()), leg.Bearing(), leg.to});
  }
  std::ranges::stable_sort(found, {}, &tNameResult::distanceNm);
  found.resize(std::clamp(most, 0, static_cast<int>(found.size())));
  return found;
}

std::optional<double> GetRouteLegLength(int route, int leg) {
  const auto from = RoutePointAt(route, leg - 1), to = RoutePointAt(route, leg);
  return from && to ? std::optional(tLeg{*from, *to}.Nm()) : std::nullopt;
}

std::optional<double> ComputeRouteLength(int route) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  if (!RoutePointAt(route, 0)) return std::nullopt;
  double total = 0;
  for (int leg = 1; leg < store->GetRoutePointCount(route); ++leg) {
    const std::optional<double> length = GetRouteLegLength(route, leg);
    if (!length) return std::nullopt;
    total += *length;
  }
  return total;
}
