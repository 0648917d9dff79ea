#include "userdata/waypoint_list.h"

#include <mutex>

#include "core/text/number_text.h"
#include "userdata/stored_objects.h"

namespace {
tObjectKey KeyOf(int id) { return {tDSType::Waypoint, static_cast<std::int16_t>(id)}; }
}  // namespace

int tWaypointList::GetWaypointCount() const {
  std::lock_guard lock(objects.mutex);
  return waypoints.Count();
}

int tWaypointList::GetWaypointAt(int position) const {
  std::lock_guard lock(objects.mutex);
  return waypoints.At(position);
}

std::optional<tWaypoint> tWaypointList::GetWaypoint(int id) const {
  std::lock_guard lock(objects.mutex);
  const tWaypoint* waypoint = waypoints.Find(id);
  return waypoint ? std::optional(*waypoint) : std::nullopt;
}

tStoreResult tWaypointList::AddWaypoint(const tWaypoint& waypoint, int& id) {
  std::lock_guard lock(objects.mutex);
  id = waypoints.FreeId([this](int number) { return IsInRoute(number); });
  if (id == kNoItem) return kRefused;
  if (!objects.PutRecord(KeyOf(id), waypoint)) {
    id = kNoItem;
    return objects.Refusal();
  }
  waypoints.Put(id, waypoint);
  return kStored;
}

tStoreResult tWaypointList::SetWaypoint(int id, const tWaypoint& waypoint) {
  std::lock_guard lock(objects.mutex);
  if (!waypoints.Find(id)) return kRefused;
  if (!objects.PutRecord(KeyOf(id), waypoint)) return objects.Refusal();
  waypoints.Put(id, waypoint);
  return kStored;
}

void tWaypointList::DeleteWaypoint(int id) {
  std::lock_guard lock(objects.mutex);
  if (!waypoints.Find(id)) return;
  waypoints.Erase(id);
  objects.Remove(KeyOf(id));
}

bool tWaypointList::FreeWaypoint(int id) {
  std::lock_guard lock(objects.mutex);
  const tWaypoint* waypoint = waypoints.Find(id);
  if (!waypoint || waypoint->kind == tWaypointKind::User || IsInRoute(id)) return false;
  DeleteWaypoint(id);
  return true;
}

void tWaypointList::DeleteAllWaypoints() {
  std::lock_guard lock(objects.mutex);
  waypoints.Clear();
  objects.RemoveAll(tDSType::Waypoint);
}

tString tWaypointList::GetDefaultWaypointName() const {
  std::lock_guard lock(objects.mutex);
  return waypoints.FreeName(
      [](int number) { return number < 1000 ? PaddedIntText(number, 3) : IntText(number); });
}

void tWaypointList::LoadWaypoint(int id, tMemoryStream& body) {
  if (!waypoints.IsNumber(id)) return;
  tWaypoint waypoint;
  ReadFields(body, waypoint);
  waypoints.Put(id, waypoint);
}

void tWaypointList::ForgetWaypoints() { waypoints.Clear(); }
