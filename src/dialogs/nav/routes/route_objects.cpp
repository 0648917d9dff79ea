#include "dialogs/nav/routes/route_objects.h"

#include "dialogs/nav/routes/route_table.h"

const tRouteObjects::tKnown* tRouteObjects::Find(const tWaypoint& point) const {
  for (const tKnown& each : known) {
    if (each.position == point.position && each.name == point.name) return &each;
  }
  return nullptr;
}

tSharedHandle tRouteObjects::Of(const tWaypoint& point) const {
  const tKnown* found = point.kind == tWaypointKind::MapObject ? Find(point) : nullptr;
  return found ? found->object : tSharedHandle();
}

std::optional<tWaypoint> tRouteObjects::NextUnknown(const tRouteTable& route) const {
  for (int i = 0; i < route.Count(); ++i) {
    const tWaypoint& point = route.At(i).waypoint;
    if (point.kind == tWaypointKind::MapObject && !Find(point)) return point;
  }
  return std::nullopt;
}

void tRouteObjects::Remember(const tWaypoint& point, const tSharedHandle& object) {
  known.push_back({point.position, point.name, object});
}
