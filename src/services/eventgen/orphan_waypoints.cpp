#include "services/eventgen/orphan_waypoints.h"

#include "userdata/data_storage_proxy.h"

std::function<void(int waypoint)> gBeforeOrphanGoes;

void DeleteOrphanWaypoints() {
  const tDataStorageProxy store;
  for (int i = store->GetWaypointCount() - 1; i >= 0; --i) {
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    const bool isOrphan = waypoint && waypoint->kind != tWaypointKind::User &&
                          store->CountRoutesWithWaypoint(id) == 0;
    if (!isOrphan) continue;
    if (gBeforeOrphanGoes) gBeforeOrphanGoes(id);
    store->FreeWaypoint(id);
  }
}
