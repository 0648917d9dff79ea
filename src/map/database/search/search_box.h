#pragma once

#include <cstdint>

#include "core/geo/mercator.h"

/** A square of the map about a point, which may reach over the date line, or round the earth. */
struct tSearchBox {
  tMercatorPoint centre;
  std::int64_t halfSide = 0;

  /** One that holds all that lies within so many nautical miles. */
  static tSearchBox Around(const tMercatorPoint& centre, double radiusNm);

  /** Touching is enough. */
  bool Meets(const tMercatorRect& rect) const {
    return rect.y1 >= centre.y - halfSide && rect.y0 <= centre.y + halfSide &&
           AtSomeTurn(
               [&](std::int64_t x) { return rect.x1 >= x - halfSide && rect.x0 <= x + halfSide; });
  }
  bool Encloses(const tMercatorRect& rect) const {
    return rect.y0 > centre.y - halfSide && rect.y1 < centre.y + halfSide &&
           AtSomeTurn(
               [&](std::int64_t x) { return rect.x0 > x - halfSide && rect.x1 < x + halfSide; });
  }

 private:
  bool AtSomeTurn(auto test) const {
    const std::int64_t x = centre.x;
    return test(x) || test(x - kMercatorPeriod) || test(x + kMercatorPeriod);
  }
};
