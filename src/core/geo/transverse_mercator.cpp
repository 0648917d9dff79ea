#include <cmath>

#include "core/geo/projection.h"

namespace {

/** What the series need of an ellipsoid: powers of its eccentricity. */
struct tSeries {
  explicit tSeries(const tEllipsoid& ellipsoid)
      : a(ellipsoid.semiMajor),
        e2(ellipsoid.SquaredEccentricity()),
        e4(e2 * e2),
        e6(e4 * e2),
        second(e2 / (1 - e2)),
        meridian(1 - e2 / 4 - 3 * e4 / 64 - 5 * e6 / 256) {}

  /** Metres along the meridian from the equator. */
  double MeridianArc(double lat) const {
    return a * (meridian * lat - (3 * e2 / 8 + 3 * e4 / 32 + 45 * e6 / 1024) * std::sin(2 * lat) +
                (15 * e4 / 256 + 45 * e6 / 1024) * std::sin(4 * lat) -
                35 * e6 / 3072 * std::sin(6 * lat));
  }

  /** The latitude at the end of such an arc. */
  double FootLatitude(double arc) const {
    const double mu = arc / (a * meridian);
    const double root = std::sqrt(1 - e2);
    const double n = (1 - root) / (1 + root);
    const double n2 = n * n, n3 = n2 * n, n4 = n3 * n;
    return mu + (3 * n / 2 - 27 * n3 / 32) * std::sin(2 * mu) +
           (21 * n2 / 16 - 55 * n4 / 32) * std::sin(4 * mu) + 151 * n3 / 96 * std::sin(6 * mu) +
           1097 * n4 / 512 * std::sin(8 * mu);
  }

  double a, e2, e4, e6, second, meridian;
};

}  // namespace

tPlaneMetres TransverseMercatorForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                       const tLatLon& position) {
  const tSeries series(ellipsoid);
  tLatLon off(position.lat, position.lon - origin.lon);
  off.NormaliseLongitude();

  const double sinLat = std::sin(off.lat), cosLat = std::cos(off.lat), tanLat = std::tan(off.lat);
  const double n = series.a / std::sqrt(1 - series.e2 * sinLat * sinLat);
  const double t = tanLat * tanLat, c = series.second * cosLat * cosLat;
  const double a = off.lon * cosLat, a2 = a * a, a4 = a2 * a2;
  const double east =
      n * a *
      (1 + (1 - t + c) * a2 / 6 + (5 - 18 * t + t * t + 72 * c - 58 * series.second) * a4 / 120);
  const double bend = a2 / 2 + (5 - t + 9 * c + 4 * c * c) * a4 / 24 +
                      (61 - 58 * t + t * t + 600 * c - 330 * series.second) * a4 * a2 / 720;
  return {east, series.MeridianArc(off.lat) - series.MeridianArc(origin.lat) + n * tanLat * bend};
}

tLatLon TransverseMercatorInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                  const tPlaneMetres& metres) {
  const tSeries series(ellipsoid);
  const double foot = series.FootLatitude(series.MeridianArc(origin.lat) + metres.north);
  const double sinLat = std::sin(foot), cosLat = std::cos(foot), tanLat = std::tan(foot);
  const double w2 = 1 - series.e2 * sinLat * sinLat;
  const double n = series.a / std::sqrt(w2);
  const double r = series.a * (1 - series.e2) / (w2 * std::sqrt(w2));
  const double t = tanLat * tanLat, c = series.second * cosLat * cosLat;
  const double d = metres.east / n, d2 = d * d, d4 = d2 * d2;

  const double sag =
      d2 / 2 - (5 + 3 * t + 10 * c - 4 * c * c - 9 * series.second) * d4 / 24 +
      (61 + 90 * t + 298 * c + 45 * t * t - 252 * series.second - 3 * c * c) * d4 * d2 / 720;
  const double turn =
      d * (1 - (1 + 2 * t + c) * d2 / 6 +
           (5 - 2 * c + 28 * t - 3 * c * c + 8 * series.second + 24 * t * t) * d4 / 120);
  tLatLon position(foot - n * tanLat / r * sag, origin.lon + turn / cosLat);
  position.NormaliseLongitude();
  return position;
}
