#pragma once

#include <optional>

#include "map/search/records.h"

/** What is worked out from the user's waypoints, routes and trails. */

/** Of his own waypoints, the nearest first; those as far stay in the order of their list. */
std::vector<tNameResult> FindNearestWaypoints(const tLatLon& position, int most);

/** Nautical miles; nothing when a point is missing. Leg 1 leads from the first point to the second. */
std::optional<double> ComputeRouteLength(int route);
std::optional<double> GetRouteLegLength(int route, int leg);

/** A line that follows a trail to 20 metres, or as closely as `most` points of a route allow, and crosses
 *  no gap of more than 500. Of the trail that is being recorded it is the shortest way home over water that
 *  she has sailed, or at home the last tour; of another one the stretch at whose end she lies, or else the
 *  longest. With too many turns that, too, is the way home from its end, and then what lies far from her is
 *  left out. */
std::vector<tMercatorPoint> SimplifyTrail(int trail, int most);
