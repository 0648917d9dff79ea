#include "bench/helm/chores.h"

#include <cstdio>

#include "bench/outing/lap.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr int kKeptChores = 200;
/** A route leads over the waypoints that were made since the last one. */
constexpr int kRoutePoints = 5;

tString NameOf(int chore) { return "Chore " + std::to_string(chore); }

/** 0 for what no chore has made. */
int ChoreOf(const tString& name) {
  int chore = 0;
  std::sscanf(name.ToUtf8().c_str(), "Chore %d", &chore);
  return chore;
}

/** Its long comment soon has the flash compacted. */
tWaypoint WaypointOf(int chore) {
  tWaypoint waypoint;
  waypoint.position = tMercatorPoint(lap::ReportAt(30 * chore).fix.Position());
  waypoint.name = NameOf(chore);
  waypoint.comment = std::string(500 + chore % 500, static_cast<char>('a' + chore % 26));
  return waypoint;
}

}  // namespace

tChores::tChores() {
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetWaypointCount(); ++i) {
    const int id = store->GetWaypointAt(i);
    waypoints[ChoreOf(store->GetWaypoint(id)->name)] = id;
  }
  for (int i = store->GetRouteCount() - 1; i >= 0; --i) {
    const int id = store->GetRouteAt(i);
    const tString name = store->GetRouteName(id);
    routes[ChoreOf(name)] = id;
    if (name.ToUtf8().starts_with("Route")) store->DeleteRoute(id);
  }
  waypoints.erase(0);
  routes.erase(0);
}

bool tChores::Do(int chore) {
  const tDataStorageProxy store;
  const int oldest = chore - kKeptChores;
  if (const auto route = routes.extract(oldest + kRoutePoints)) store->DeleteRoute(route.mapped());
  if (const auto waypoint = waypoints.extract(oldest)) store->DeleteWaypoint(waypoint.mapped());

  tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
  alarms.deepDepth = static_cast<float>(chore);
  return kSonarAlarmSettings.Save(alarms) &&
         (waypoints.contains(chore) ||
          store->AddWaypoint(WaypointOf(chore), waypoints[chore]) == kStored) &&
         (chore % kRoutePoints != 0 || MakeRoute(chore));
}

bool tChores::MakeRoute(int chore) {
  const tDataStorageProxy store;
  if (routes.contains(chore)) store->DeleteRoute(routes[chore]);
  int& route = routes[chore];
  bool isMade =
      store->AddRoute(route) == kStored && store->SetRouteName(route, NameOf(chore)) == kStored;
  for (int i = 0; i < kRoutePoints; ++i) {
    isMade = isMade && store->InsertRoutePoint(route, i, waypoints[chore - i]) == kStored;
  }
  return isMade;
}

bool tChores::HasRoute(int chore) const {
  const tDataStorageProxy store;
  for (int i = 0; i < kRoutePoints; ++i) {
    const int point = routes.contains(chore) ? store->GetRoutePoint(routes.at(chore), i) : kNoItem;
    if (store->GetWaypoint(point) != WaypointOf(chore - i)) return false;
  }
  return true;
}

std::string tChores::Missing(int done, int begun) const {
  const tDataStorageProxy store;
  std::string missing;
  const auto miss = [&](const char* what, int chore) {
    missing += std::string(what) + " " + std::to_string(chore) + " is missing. ";
  };
  const int oldest = begun - kKeptChores + 1;
  for (int chore = std::max(oldest, 1); chore <= done; ++chore) {
    if (!waypoints.contains(chore) ||
        store->GetWaypoint(waypoints.at(chore)) != WaypointOf(chore)) {
      miss("Waypoint", chore);
    }
    const bool hasRoute = chore % kRoutePoints == 0 && chore >= oldest + kRoutePoints;
    if (hasRoute && !HasRoute(chore)) miss("Route", chore);
  }
  const auto setting = static_cast<int>(kSonarAlarmSettings.Load().deepDepth);
  if (done > 0 && (setting < done || setting > begun)) miss("Setting", done);
  return missing;
}
