#include "core/geo/great_circle.h"

#include <cmath>

#include "core/geo/cached_maths.h"
#include "core/geo/segment.h"
#include "core/lengths.h"

namespace {

constexpr double kNauticalMilesPerMetre = 1 / kMetresPerNauticalMile;

/** Below this the arc cosine has too few digits left. */
constexpr double kFlatNauticalMiles = 0.1;

double FlatDistanceNm(double lat1, double lon1, double lat2, double lon2) {
  tLatLon difference(lat1 - lat2, lon1 - lon2);
  difference.NormaliseLongitude();
  return std::hypot(difference.lat, difference.lon * CachedCos(lat1)) * kNauticalMilesPerRadian;
}

}  // namespace

double GreatCircleBearing(double sinLat1, double cosLat1, double sinLat2, double cosLat2,
                          double sinDeltaLon, double cosDeltaLon) {
  const double east = cosLat2 * sinDeltaLon;
  const double north = cosLat1 * sinLat2 - sinLat1 * cosLat2 * cosDeltaLon;
  if (east == 0 && north == 0) return 0;
  const double bearing = std::atan2(east, north);
  return bearing < 0 ? bearing + kTwoPi : bearing;
}

double GreatCircleDistanceNm(double lat1, double lon1, double lat2, double lon2) {
  const double cosArc = CachedCos(lat2) * CachedCos(lon2 - lon1) * CachedCos(lat1) +
                        CachedSin(lat2) * CachedSin(lat1);
  const double distance = std::acos(cosArc) * kNauticalMilesPerRadian;
  // Written so that a cosine just above 1, which has no arc, takes the flat way too.
  return distance >= kFlatNauticalMiles ? distance : FlatDistanceNm(lat1, lon1, lat2, lon2);
}

double RhumbDistanceNm(const tLatLon& from, const tLatLon& to) {
  const tMercatorPoint start(from), end(to);
  return CachedCos(from.lat) * MapDistance(start, end) * kNauticalMilesPerMetre;
}
