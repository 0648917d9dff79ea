#pragma once

#include <span>

#include "core/geo/mercator.h"

/** The point of a route to sail to first: the end of the leg that lies nearest to the boat, or the
 *  first point while the boat has not reached the route yet. Of equally near legs the later one; but
 *  where a route leads by the same place several times, the first of them: out before home. A round
 *  trip, whose ends are at most half a mile apart, begins in the harbour where it ends: within a tenth
 *  of a mile of its last point, or beyond that. */
int NearestLeg(std::span<const tMercatorPoint> route, const tMercatorPoint& boat);
