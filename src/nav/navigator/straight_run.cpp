#include "nav/navigator/straight_run.h"

#include <algorithm>
#include <cmath>

#include "core/lengths.h"

tStraightRun::tStraightRun(const tLatLon& start)
    : start(start), width(20 * kMetresPerFoot / std::max(std::cos(start.lat), 0.01)) {}

tStraightRun::tWay tStraightRun::WayTo(const tMercatorPoint& place) const {
  const double north = DifferenceY(start.y, place.y), east = DifferenceX(start.x, place.x);
  return {std::hypot(north, east), std::atan2(east, north)};
}

void tStraightRun::Add(const tMercatorPoint& place) {
  const tWay way = WayTo(place);
  if (way.distance <= width) return;
  if (furthest == 0) axis = way.direction;
  furthest = std::max(furthest, way.distance);
  const double off = std::remainder(way.direction - axis, kTwoPi);
  const double play = std::asin(width / way.distance);
  left = std::max(left, off - play);
  right = std::min(right, off + play);
}

bool tStraightRun::IsStraightTo(const tMercatorPoint& end) const {
  const tWay way = WayTo(end);
  if (way.distance < furthest - width) return false;  // she has turned back
  const double off = std::remainder(way.direction - axis, kTwoPi);
  return off >= left && off <= right;
}
