#include "core/geo/lat_lon.h"

#include <cmath>

#include "core/geo/cached_maths.h"
#include "core/geo/mercator.h"

tLatLon::tLatLon(const tMercatorPoint& point)
    : lat(2 * CachedAtan(std::exp(point.y / kMercatorRadius)) - kHalfPi),
      lon(point.x / kMercatorRadius) {}

void tLatLon::NormaliseLongitude() {
  if (lon > kPi) lon -= kTwoPi;
  if (lon < -kPi) lon += kTwoPi;
}

void tLatLon::Normalise() {
  if (lat > kHalfPi) {
    lat = kPi - lat;
    lon += kPi;
  }
  if (lat < -kHalfPi) {
    lat = -kPi - lat;
    lon += kPi;
  }
  // Subtracting turns from a damaged, huge longitude would take for ever.
  if (lon > 100 || lon < -100) lon = std::fmod(lon, kTwoPi);
  while (lon > kPi) lon -= kTwoPi;
  while (lon < -kPi) lon += kTwoPi;
}

void tLatLon::Offset(double distance, double bearing) {
  bearing = std::fmod(bearing, kTwoPi);
  if (bearing < 0) bearing += kTwoPi;
  const double arc = distance * kRadiansPerNauticalMile;
  const double sinLat = CachedSin(lat), cosLat = CachedCos(lat);
  const double newLat =
      CachedAsin(CachedCos(bearing) * CachedSin(arc) * cosLat + CachedCos(arc) * sinLat);
  const double cosNewLat = CachedCos(newLat);

  double turn = 0;
  if (cosLat != 0 && cosNewLat != 0) {
    turn = CachedAcos((CachedCos(arc) - sinLat * CachedSin(newLat)) / (cosLat * cosNewLat));
    if (std::isnan(turn)) turn = 0;
  }
  lat = newLat;
  lon += bearing > kPi ? -turn : turn;
  NormaliseLongitude();
}
