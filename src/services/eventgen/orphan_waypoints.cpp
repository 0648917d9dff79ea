#include "services/eventgen/orphan_waypoints.h"

#include "userdata/data_storage_proxy.h"

tNews<int>& OrphanGoes() {
  static tNews<int> news;
  return news;
}

void DeleteOrphanWaypoints() {
  const tDataStorageProxy store;
  for (int i = store->GetWaypointCount() - 1; i >= 0; --i) {
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    const bool isOrphan = waypoint && waypoint->kind != tWaypointKind::User &&
                          store->CountRoutesWithWaypoint(id) == 0;
    if (!isOrphan) continue;
    OrphanGoes().Tell(id);
    store->FreeWaypoint(id);
  }
}
