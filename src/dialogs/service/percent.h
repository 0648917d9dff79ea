#pragma once

#include <algorithm>
#include <cstdint>

/** For progress bars: 0 to 100, and 0 of nothing. */
constexpr int PercentOf(std::int64_t part, std::int64_t whole) {
  return whole > 0 ? static_cast<int>(std::clamp<std::int64_t>(part * 100 / whole, 0, 100)) : 0;
}
