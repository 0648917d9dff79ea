#include "core/geo/mercator.h"

#include <cmath>

#include "core/geo/cached_maths.h"
#include "core/geo/rounding.h"

tMercatorPoint::tMercatorPoint(const tLatLon& position)
    : x(RoundToInt32(position.lon * kMercatorRadius)) {
  if (position.lat >= kHalfPi) {
    y = kMercatorPoleY;
  } else if (position.lat <= -kHalfPi) {
    y = -kMercatorPoleY;
  } else {
    const double stretched = std::log(CachedTan((position.lat + kHalfPi) * 0.5));
    y = RoundToInt32(stretched * kMercatorRadius);
  }
}
