#pragma once

#include <span>
#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "userdata/store_result.h"

/** Changes of routes after which the numbers of their points are right, and the navigator knows. */

/** Before the point `index`. A waypoint that was made for this goes again when it fails. */
tStoreResult InsertIntoRoute(int route, int index, int waypoint);

/** A point that was made for routes goes with the last place that it had in any. */
void RemoveFromRoute(int route, int index);

/** Takes one of the user's waypoints out of all routes, and out of the store. */
void DeleteWaypointEverywhere(int waypoint);

/** A place between two points of a route. It stays there while points are deleted. */
class tPlaceInRoute {
 public:
  /** Before the point `index`. */
  tPlaceInRoute(int route, int index);
  int Index() const;

 private:
  int route;
  std::vector<int> before;  // the waypoints on the way there
};

/** How far it got. */
struct tStoredRoute {
  int route = kNoItem;  // none when there was nothing to store, or no room for a route
  tStoreResult routeResult = kStored;
  tStoreResult pointResult = kStored;  // of the point that ended it
};

/** A new route with numbered points of its own. Ends at the first that finds no room. */
tStoredRoute StoreRoute(const tString& name, std::span<const tMercatorPoint> points,
                        std::int32_t time);
