#include "nav/navigator/nearest_leg.h"

#include <cmath>
#include <limits>

#include "core/geo/segment.h"

namespace {

double Distance(const tMercatorPoint& a, const tMercatorPoint& b) {
  return std::hypot(DifferenceY(a.y, b.y), DifferenceX(a.x, b.x));
}

}  // namespace

int NearestLeg(std::span<const tMercatorPoint> route, const tMercatorPoint& boat) {
  int nearest = 0;
  int shortest = std::numeric_limits<int>::max();
  bool isAtEnd = false;
  double length = 0;
  for (std::size_t i = 1; i < route.size(); ++i) {
    length += Distance(route[i - 1], route[i]);
    const tSegmentDistance to = DistanceToSegment(route[i - 1], route[i], boat);
    if (to.distance > shortest) continue;
    shortest = to.distance;
    const bool isBeforeRoute = i == 1 && to.nearest == route.front();
    nearest = isBeforeRoute ? 0 : static_cast<int>(i);
    isAtEnd = i + 1 == route.size() && to.nearest == route.back();
  }
  const bool isRoundTrip = isAtEnd && Distance(route.front(), route.back()) < length / 10;
  return isRoundTrip ? 0 : nearest;
}
