#pragma once

#include <cmath>

#include "core/geo/great_circle.h"

/** The great circle from one position to another. */
struct tLeg {
  tLatLon from, to;

  double Nm() const { return GreatCircleDistanceNm(from.lat, from.lon, to.lat, to.lon); }
  /** At its beginning; radians, true. */
  float Bearing() const {
    const double east = to.lon - from.lon;
    return static_cast<float>(GreatCircleBearing(std::sin(from.lat), std::cos(from.lat),
                                                 std::sin(to.lat), std::cos(to.lat), std::sin(east),
                                                 std::cos(east)));
  }
};
