#pragma once

#include <optional>
#include <vector>

#include "userdata/settings/map_view.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/waypoint.h"

/** The way that a map window shows: the route that is being planned, else where the unit is going. */
struct tShownRoute {
  explicit tShownRoute(int window);

  /** Of the route, with their ids; without those that cannot be read. */
  std::vector<std::pair<int, tWaypoint>> Points() const;

  /** The window is lent for finding a place, and shows no way. */
  bool isHidden = false;
  int route = kNoItem;
  std::optional<tNavDestination> goTo;
};

/** Tells the map database which of its objects lie on the way, and the plotter which of the route's
 *  points no map has. False when there is neither, and was none: pictures stay as they are. */
bool UpdateRouteObjects();

/** No window stays lent to a screen, or in the middle of planning. */
void ResetMapViewModes();
