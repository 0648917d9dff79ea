#pragma once

#include "core/geo/angle.h"

struct tMercatorPoint;

/**
 * A geographic position in radians, north and east positive: on WGS 84 everywhere but inside the
 * texts that the user reads and types. Nothing keeps the range; the operations fold where they say.
 */
struct tLatLon {
  double lat = 0;
  double lon = 0;

  constexpr tLatLon() = default;
  constexpr tLatLon(double latitude, double longitude) : lat(latitude), lon(longitude) {}
  explicit tLatLon(const tMercatorPoint& point);

  static constexpr tLatLon Degrees(double latitude, double longitude) {
    return {latitude * kRadiansPerDegree, longitude * kRadiansPerDegree};
  }

  bool operator==(const tLatLon&) const = default;

  /** Brings a longitude that is at most one turn away into -pi to pi. */
  void NormaliseLongitude();

  /** Folds a position that ran over a pole or round the earth any number of times. */
  void Normalise();

  /** Moves along a great circle: nautical miles, bearing in radians clockwise from true north. */
  void Offset(double distance, double bearing);
};
