#include "core/geo/segment.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/geo/rounding.h"

namespace {

int64_t Length(int32_t difference) { return std::abs(int64_t{difference}); }

/** Whether the way from `a` to `b` passes a place, all three told relative to that place. */
bool Between(int32_t toA, int32_t toB) { return toA == 0 || toB == 0 || (toA < 0) != (toB < 0); }

constexpr int32_t kFarAway = std::numeric_limits<int32_t>::max();

}  // namespace

double MapDistance(const tMercatorPoint& a, const tMercatorPoint& b) {
  const double east = DifferenceX(a.x, b.x), north = DifferenceY(a.y, b.y);
  return std::sqrt(east * east + north * north);  // hypot would take several times as long
}

tMercatorPoint FootOfPerpendicular(const tMercatorPoint& a, const tMercatorPoint& b,
                                   const tMercatorPoint& point) {
  const int32_t run = DifferenceX(a.x, b.x);
  if (run == 0) return {point.y, a.x};
  const double slope = static_cast<double>(DifferenceY(a.y, b.y)) / run;
  const double eastOfB = DifferenceX(b.x, point.x);
  const double y = (eastOfB * slope + point.y * slope * slope + b.y) / (slope * slope + 1);
  return {RoundToInt32(y), RoundToInt32(point.x - (y - point.y) * slope)};
}

tMercatorPoint ClampToSegment(const tMercatorPoint& a, const tMercatorPoint& b,
                              const tMercatorPoint& onLine) {
  const int32_t upToA = DifferenceY(onLine.y, a.y), upToB = DifferenceY(onLine.y, b.y);
  const int32_t eastToA = DifferenceX(onLine.x, a.x), eastToB = DifferenceX(onLine.x, b.x);
  const bool steep = Length(DifferenceX(a.x, b.x)) <= Length(DifferenceY(a.y, b.y));
  if (steep ? Between(upToA, upToB) : Between(eastToA, eastToB)) return onLine;
  const bool bIsNearer = a.y == b.y ? Length(eastToB) < Length(eastToA)  //
                                    : Length(upToB) < Length(upToA);
  return bIsNearer ? b : a;
}

tNearestPoint NearestPointOnSegment(int shift, const tMercatorPoint& a, const tMercatorPoint& b,
                                    const tMercatorPoint& point) {
  // Most pieces of a long trail are far off. They are told by their ends alone.
  const int64_t limit = int64_t{32768} << shift;
  const auto isBeyond = [limit](int32_t toA, int32_t toB) {
    return (toA < 0) == (toB < 0) && std::min(Length(toA), Length(toB)) > limit;
  };
  const int32_t upFromA = DifferenceY(a.y, point.y), upFromB = DifferenceY(b.y, point.y);
  if (isBeyond(upFromA, upFromB)) return {kFarAway, Length(upFromB) < Length(upFromA) ? b : a};
  const int32_t eastFromA = DifferenceX(a.x, point.x), eastFromB = DifferenceX(b.x, point.x);
  if (isBeyond(eastFromA, eastFromB)) {
    return {kFarAway, Length(eastFromB) < Length(eastFromA) ? b : a};
  }

  const tMercatorPoint nearest = ClampToSegment(a, b, FootOfPerpendicular(a, b, point));
  const int64_t dy = Length(DifferenceY(nearest.y, point.y)) >> shift;
  const int64_t dx = Length(DifferenceX(nearest.x, point.x)) >> shift;
  if (dy > 32767 || dx > 32767) return {kFarAway, nearest};
  return {static_cast<int32_t>(dx * dx + dy * dy), nearest};
}

tSegmentDistance DistanceToSegment(const tMercatorPoint& a, const tMercatorPoint& b,
                                   const tMercatorPoint& point) {
  const tMercatorPoint nearest = ClampToSegment(a, b, FootOfPerpendicular(a, b, point));
  return {RoundToInt32(MapDistance(nearest, point)), nearest};
}
