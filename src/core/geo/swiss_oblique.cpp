#include <cmath>

#include "core/geo/projection.h"

namespace {

/** Latitude on a sphere as the isometric one, in which conformal maps are straight. */
double Isometric(double lat) { return std::log(std::tan(kPi / 4 + lat / 2)); }
double FromIsometric(double isometric) { return 2 * std::atan(std::exp(isometric)) - kHalfPi; }

/** The sphere that fits the ellipsoid at the origin. */
struct tSwissSphere {
  tSwissSphere(const tEllipsoid& ellipsoid, const tLatLon& origin)
      : e2(ellipsoid.SquaredEccentricity()), e(std::sqrt(e2)) {
    const double sinLat = std::sin(origin.lat), cosLat = std::cos(origin.lat);
    alpha = std::sqrt(1 + e2 * std::pow(cosLat, 4) / (1 - e2));
    lat0 = std::asin(sinLat / alpha);
    offset = Isometric(lat0) - alpha * EllipsoidIsometric(origin.lat);
    radius = ellipsoid.semiMajor * std::sqrt(1 - e2) / (1 - e2 * sinLat * sinLat);
  }

  double EllipsoidIsometric(double lat) const {
    return Isometric(lat) - e * std::atanh(e * std::sin(lat));
  }

  double e2, e, alpha, lat0, offset, radius;
};

}  // namespace

tPlaneMetres SwissObliqueForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                 const tLatLon& position) {
  const tSwissSphere sphere(ellipsoid, origin);
  const double lat =
      FromIsometric(sphere.alpha * sphere.EllipsoidIsometric(position.lat) + sphere.offset);
  const double lon = sphere.alpha * (position.lon - origin.lon);
  const double obliqueLat = std::asin(std::cos(sphere.lat0) * std::sin(lat) -
                                      std::sin(sphere.lat0) * std::cos(lat) * std::cos(lon));
  const double obliqueLon = std::asin(std::cos(lat) * std::sin(lon) / std::cos(obliqueLat));
  return {sphere.radius * obliqueLon, sphere.radius * Isometric(obliqueLat)};
}

tLatLon SwissObliqueInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                            const tPlaneMetres& metres) {
  const tSwissSphere sphere(ellipsoid, origin);
  const double obliqueLat = FromIsometric(metres.north / sphere.radius);
  const double obliqueLon = metres.east / sphere.radius;
  const double lat = std::asin(std::cos(sphere.lat0) * std::sin(obliqueLat) +
                               std::sin(sphere.lat0) * std::cos(obliqueLat) * std::cos(obliqueLon));
  const double lon = std::asin(std::cos(obliqueLat) * std::sin(obliqueLon) / std::cos(lat));

  const double target = (Isometric(lat) - sphere.offset) / sphere.alpha;
  double geodetic = lat;
  for (int i = 0; i < 6; ++i) {
    const double sine = std::sin(geodetic);
    const double step = (sphere.EllipsoidIsometric(geodetic) - target) * std::cos(geodetic) *
                        (1 - sphere.e2 * sine * sine) / (1 - sphere.e2);
    geodetic -= step;
    if (std::abs(step) < 1e-10) break;
  }
  return {geodetic, origin.lon + lon / sphere.alpha};
}
