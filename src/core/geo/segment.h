#pragma once

#include <cstdint>

#include "core/geo/mercator.h"

/** Straight pieces of legs, trails and roads on the map, for finding what lies under the cursor. */

/** In metres of the map. */
double MapDistance(const tMercatorPoint& a, const tMercatorPoint& b);

/** On the endless line through `a` and `b`. */
tMercatorPoint FootOfPerpendicular(const tMercatorPoint& a, const tMercatorPoint& b,
                                   const tMercatorPoint& point);

/** `onLine` itself when it lies between `a` and `b`, else the nearer of the two. */
tMercatorPoint ClampToSegment(const tMercatorPoint& a, const tMercatorPoint& b,
                              const tMercatorPoint& onLine);

struct tNearestPoint {
  /** In units of 2^shift metres; the largest number when it is too far to be squared. */
  int32_t squaredDistance;
  tMercatorPoint point;
};
tNearestPoint NearestPointOnSegment(int shift, const tMercatorPoint& a, const tMercatorPoint& b,
                                    const tMercatorPoint& point);

struct tSegmentDistance {
  /** Map metres. */
  int32_t distance;
  tMercatorPoint nearest;
};
tSegmentDistance DistanceToSegment(const tMercatorPoint& a, const tMercatorPoint& b,
                                   const tMercatorPoint& point);
