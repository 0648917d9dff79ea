#include "map/database/search/search_box.h"

#include <cmath>

tSearchBox tSearchBox::Around(const tMercatorPoint& centre, double radiusNm) {
  // A circle reaches furthest on the map towards the pole, where the map is stretched most.
  constexpr double kHighestLatitude = 89 * kRadiansPerDegree;
  constexpr int kRounding = 3;
  const double latitude = std::abs(tLatLon(centre).lat);
  const double furthest = latitude + radiusNm * kRadiansPerNauticalMile;
  if (!(furthest < kHighestLatitude)) return {centre, 2 * std::int64_t{kMercatorPoleY}};
  return {centre, tMercatorPoint(tLatLon(furthest, 0)).y - std::llabs(centre.y) + kRounding};
}
