#pragma once

#include <optional>

#include "core/geo/mercator.h"

/** The boat as maps want it, at one moment. Without a fix, where it was last. */
struct tBoat {
  static tBoat Now();

  tLatLon position;
  tMercatorPoint place;
  double course = 0;  // radians, true
  int heading = 0;    // the same in degrees, 0 to 359
  /** Where the user's bearings begin: 0, or with magnetic ones the variation, in radians. */
  double north = 0;
  double knots = 0;
  bool hasFix = false, isCorrected = false, isSimulated = false;
  std::optional<tMercatorPoint> destination;
  int legCourse = 0;  // degrees; 0 without a destination

  double MapMetresPerSecond() const;
};

/** Whole degrees, 0 to 359. */
int CompassDegrees(double radians);

/** Nearer to the poles there is no map. */
constexpr int kLastMapY = 70803444;
constexpr bool IsOnMap(const tMercatorPoint& place) {
  return place.y >= -kLastMapY && place.y <= kLastMapY;
}
