#include "nav/navigator/nearest_leg.h"

#include <limits>

#include "core/geo/segment.h"

int NearestLeg(std::span<const tMercatorPoint> route, const tMercatorPoint& boat) {
  int nearest = 0;
  int shortest = std::numeric_limits<int>::max();
  for (std::size_t i = 1; i < route.size(); ++i) {
    const tSegmentDistance to = DistanceToSegment(route[i - 1], route[i], boat);
    if (to.distance > shortest) continue;
    shortest = to.distance;
    const bool isBeforeRoute = i == 1 && to.nearestIsStart;
    nearest = isBeforeRoute ? 0 : static_cast<int>(i);
  }
  return nearest;
}
