#pragma once

#include <vector>

#include "core/geo/mercator.h"

/** What navigation asks of the search for things on the map, which enters itself before the tasks
 *  start. Without it nothing happens. For any task. */
class tMapSearch {
 public:
  virtual ~tMapSearch() = default;

  /** The unit is going somewhere else (userdata/settings/nav_destination.h): maps that are drawn from
   *  now on show the objects on that way. */
  virtual void MarkDestination() {}

  /** The map in use knows streets by their names, or houses by their addresses. */
  virtual bool HasStreets() const { return false; }
  virtual bool HasAddresses() const { return false; }

  /** Reduces a trail to the turns that matter most, for as many waypoints as there is room for.
   *  kTrailRouteEvent tells when they are there; false when it will not. */
  [[nodiscard]] virtual bool RequestTrailRoute(int /*trail*/, int /*room*/) { return false; }
  /** The newest point last. Can be had once. */
  virtual std::vector<tMercatorPoint> TakeTrailRoute() { return {}; }
};

tMapSearch& MapSearch();
/** Null puts the quiet one back. */
void SetMapSearch(tMapSearch* search);
