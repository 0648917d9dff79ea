#include "dialogs/nav/finds/user_waypoints.h"

#include "core/kernel_lock.h"
#include "core/text/translate.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window.h"
#include "userdata/data_storage_proxy.h"

int FindUserWaypoint(const std::function<bool(int, const tWaypoint&)>& isWanted) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  for (int i = 0, count = store->GetWaypointCount(); i < count; ++i) {
    KernelSafePoint();
    const int id = store->GetWaypointAt(i);
    const auto waypoint = store->GetWaypoint(id);
    if (waypoint && waypoint->kind == tWaypointKind::User && isWanted(id, *waypoint)) return id;
  }
  return kNoItem;
}

bool HasUserWaypoints() {
  return FindUserWaypoint([](int, const tWaypoint&) { return true; }) != kNoItem;
}

bool CheckUserWaypoints(tWindow& owner) {
  if (HasUserWaypoints()) return true;
  ShowError(owner, Tr("There are no user waypoints saved."));
  return false;
}
