#pragma once

#include <optional>

#include "map/search/records.h"

/** What is worked out from the user's waypoints, routes and trails. */

/** Of his own waypoints, the nearest first; those as far stay in the order of their list. */
std::vector<tNameResult> FindNearestWaypoints(const tLatLon& position, int most);

/** Nautical miles; nothing when a point is missing. Leg 1 leads from the first point to the second. */
std::optional<double> ComputeRouteLength(int route);
std::optional<double> GetRouteLegLength(int route, int leg);

/** A line of at most 30 points that follows a trail along its longest stretch without a gap, or along
 *  the end of that when it has too many turns. */
std::vector<tMercatorPoint> SimplifyTrail(int trail);
