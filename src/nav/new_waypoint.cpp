#include "nav/new_waypoint.h"

#include "nav/gps/gps.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/choices.h"

tWaypoint NewWaypoint(const tMercatorPoint& position) {
  tWaypoint waypoint;
  waypoint.position = position;
  waypoint.name = tDataStorageProxy()->GetDefaultWaypointName();
  waypoint.time = GPS().Utc();
  if (const int symbol = kLastSymbol.Load().symbol) {
    waypoint.symbol = static_cast<std::uint16_t>(symbol);
  }
  return waypoint;
}
