#pragma once

#include <cstdlib>

#include "core/geo/mercator.h"

/** Two maps, or two levels of detail, round one place differently. */
inline bool IsSamePlace(const tMercatorPoint& a, const tMercatorPoint& b) {
  constexpr std::int64_t kSlack = 2;
  return std::llabs(DifferenceY(a.y, b.y)) <= kSlack && std::llabs(DifferenceX(a.x, b.x)) <= kSlack;
}
