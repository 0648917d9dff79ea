#pragma once

#include <cstdint>

#include "core/geo/lat_lon.h"

/** The earth of the map: a sphere whose radius is the polar one of WGS 84, in metres. */
constexpr double kMercatorRadius = 6356752.3142;

/** Once round the map in metres, and the easternmost x that is not folded. */
constexpr int32_t kMercatorPeriod = 39940650;
constexpr int32_t kMercatorMaxX = kMercatorPeriod / 2;

/** Where a pole lies instead of at infinity. */
constexpr int32_t kMercatorPoleY = (1 << 30) - 1;

/**
 * A position on the map in metres of a spherical Mercator projection, north and east positive.
 * Times the cosine of the latitude, map metres become metres on the ground.
 */
struct tMercatorPoint {
  int32_t y = 0;
  int32_t x = 0;

  constexpr tMercatorPoint() = default;
  constexpr tMercatorPoint(int32_t north, int32_t east) : y(north), x(east) {}
  explicit tMercatorPoint(const tLatLon& position);

  bool operator==(const tMercatorPoint&) const = default;

  /** Folds an x that is at most one period away into the map, and gives it back. */
  constexpr int32_t WrapX() { return x = Wrapped(x); }

  static constexpr int32_t Wrapped(int32_t x) {
    if (x > kMercatorMaxX) return x - kMercatorPeriod;
    if (x < -kMercatorMaxX) return x + kMercatorPeriod;
    return x;
  }
};

/** Differences with the low 32 bits kept, so that a damaged position does no harm. */
constexpr int32_t DifferenceY(int32_t from, int32_t to) {
  return static_cast<int32_t>(int64_t{to} - from);
}
/** The short way round the earth, eastward positive: what is to be compared or scaled. */
constexpr int32_t DifferenceX(int32_t from, int32_t to) {
  return tMercatorPoint::Wrapped(static_cast<int32_t>(int64_t{to} - from));
}

/** South-west and north-east corner; both edges belong to the rectangle. */
struct tMercatorRect {
  int32_t y0 = 0;
  int32_t x0 = 0;
  int32_t y1 = 0;
  int32_t x1 = 0;

  bool operator==(const tMercatorRect&) const = default;

  /** None of the questions looks round the edge of the map. */
  constexpr bool Contains(const tMercatorPoint& point) const {
    return y0 <= point.y && point.y <= y1 && x0 <= point.x && point.x <= x1;
  }
  /** They have a point in common, if only on their edges. */
  constexpr bool Touches(const tMercatorRect& other) const {
    return y0 <= other.y1 && other.y0 <= y1 && x0 <= other.x1 && other.x0 <= x1;
  }
  /** Rectangles that only touch don't intersect. */
  constexpr bool Intersects(const tMercatorRect& other) const {
    return y0 < other.y1 && other.y0 < y1 && x0 < other.x1 && other.x0 < x1;
  }
};
