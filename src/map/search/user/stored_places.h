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
 *  no gap. Of the trail that is being recorded it is the way that the boat has come from her berth; of
 *  another one the stretch at whose end she lies, or else the longest. With too many turns it leaves out
 *  rounds on the way back, and then what lies far from her. */
std::vector<tMercatorPoint> SimplifyTrail(int trail, int most);
