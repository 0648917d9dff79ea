#include "nav/navigator/nearest_leg.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/geo/great_circle.h"
#include "core/geo/segment.h"
#include "core/lengths.h"

namespace {

/** But for the rounding of places on a leg. */
bool IsOnePlace(const tMercatorPoint& a, const tMercatorPoint& b) { return MapDistance(a, b) <= 2; }

double Miles(const tMercatorPoint& a, const tMercatorPoint& b) {
  return RhumbDistanceNm(tLatLon(a), tLatLon(b));
}

/** As by a fairway buoy, and ends not far beyond. */
bool ComesBackByStart(const tMercatorPoint& start, const tMercatorPoint& beforeEnd,
                      const tMercatorPoint& end, double length) {
  const double before = length - MapDistance(beforeEnd, end);
  return MapDistance(start, end) < before / 2 &&
         Miles(start, DistanceToSegment(beforeEnd, end, start).nearest) <= 0.1;
}

struct tLeg {
  int end = 0;
  tSegmentDistance to = {std::numeric_limits<int>::max(), {}};
};

}  // namespace

int NearestLeg(std::span<const tMercatorPoint> route, const tMercatorPoint& boat) {
  tLeg nearest;
  int first = 0, last = 0;
  double length = 0;
  for (std::size_t i = 1; i < route.size(); ++i) {
    const tMercatorPoint& from = route[i - 1];
    if (IsOnePlace(from, route[i])) continue;
    length += MapDistance(from, route[i]);
    const tLeg leg{static_cast<int>(i), DistanceToSegment(from, route[i], boat)};
    const tMercatorPoint& place = leg.to.nearest;
    if (first == 0) first = leg.end;
    const bool wasHere = nearest.end > 0 && IsOnePlace(place, nearest.to.nearest);
    const bool isAtMark = nearest.end == last && IsOnePlace(place, from);
    if (wasHere ? isAtMark : leg.to.distance <= nearest.to.distance) nearest = leg;
    last = leg.end;
  }
  if (nearest.end == 0) return 0;
  const tMercatorPoint &start = route.front(), &end = route.back(), &place = nearest.to.nearest;
  if (nearest.end == first && IsOnePlace(place, start)) return 0;
  constexpr double kHarbour = 0.5;
  const double toEnd = Miles(boat, end);
  const bool isHome = nearest.end == last && (toEnd <= 0.1 || IsOnePlace(place, end));
  const bool isOneHarbour = MapDistance(start, end) < length / 10 && Miles(start, end) <= kHarbour;
  const bool isRoundTrip =
      isOneHarbour || (toEnd <= kHarbour && ComesBackByStart(start, route[last - 1], end, length));
  return isHome && isRoundTrip ? 0 : nearest.end;
}

std::optional<int> LegsGoneBy(std::span<const tMercatorPoint> ahead, const tMercatorPoint& boat,
                              double course) {
  constexpr double kLeastLeg = 20, kClearlyNearer = 30, kAlongside = 100;  // metres
  const double metre = 1 / std::cos(tLatLon(boat).lat);                    // of the map
  std::optional<int> found;
  double nearest = kNearWayNm * kMetresPerNauticalMile * metre;
  for (std::size_t i = 1; i < ahead.size(); ++i) {
    const tMercatorPoint &from = ahead[i - 1], &to = ahead[i];
    const double distance = DistanceToSegment(from, to, boat).distance;
    const double direction = std::atan2(DifferenceX(from.x, to.x), DifferenceY(from.y, to.y));
    const bool isAlong = std::abs(std::remainder(course - direction, kTwoPi)) <= kPi / 3;
    if (isAlong && distance < nearest && MapDistance(from, to) > kLeastLeg * metre) {
      nearest = distance;
      found = static_cast<int>(i) - 1;
    }
    if (i == 1) nearest = std::min(kAlongside * metre, distance - kClearlyNearer * metre);
  }
  return found;
}

bool IsOnNextLeg(const tMercatorPoint& from, const tMercatorPoint& mark, const tMercatorPoint& next,
                 const tMercatorPoint& boat) {
  constexpr double kOnLeg = 30, kClearlyNearer = 3;      // metres, times
  const double metre = 1 / std::cos(tLatLon(boat).lat);  // of the map
  const double toNext = DistanceToSegment(mark, next, boat).distance;
  const double toThis = DistanceToSegment(from, mark, boat).distance;
  return toNext <= kOnLeg * metre || kClearlyNearer * toNext <= toThis;
}
