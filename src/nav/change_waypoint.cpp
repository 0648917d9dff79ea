#include "nav/change_waypoint.h"

#include "nav/navigator/navigator.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/recent_destinations.h"

namespace {

void RememberAnew(const tWaypoint& before, const tWaypoint& now) {
  const tRecentFind old{before.name, before.position}, changed{now.name, now.position};
  tRecentDestinations recent = kRecentDestinations.Load();
  if (old != changed && recent.Replace(old, changed)) kRecentDestinations.Save(recent);
}

}  // namespace

tStoreResult ChangeWaypoint(int id, const tWaypoint& changed) {
  const auto before = tDataStorageProxy()->GetWaypoint(id);
  const tStoreResult result = tDataStorageProxy()->SetWaypoint(id, changed);
  if (result != kStored) return result;
  if (before) RememberAnew(*before, changed);
  Navigator().OnWaypointChanged(id);
  return kStored;
}
