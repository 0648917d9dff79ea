#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

namespace mapmaker {

/** East and north, in map metres or in the units of a section's resolution. */
struct tPoint {
  int32_t x = 0;
  int32_t y = 0;

  auto operator<=>(const tPoint&) const = default;
};

using tPath = std::vector<tPoint>;
/** The lines of one thing, or the rings of one area, which are filled by parity. */
using tPaths = std::vector<tPath>;

/** Holds nothing until something is added. */
struct tBox {
  int32_t x0 = std::numeric_limits<int32_t>::max();
  int32_t y0 = std::numeric_limits<int32_t>::max();
  int32_t x1 = std::numeric_limits<int32_t>::min();
  int32_t y1 = std::numeric_limits<int32_t>::min();

  bool IsEmpty() const { return x0 > x1; }
  int32_t Width() const { return x1 - x0; }
  int32_t Height() const { return y1 - y0; }
  bool Contains(tPoint p) const { return x0 <= p.x && p.x <= x1 && y0 <= p.y && p.y <= y1; }
  /** Its sides may have changed places when the two lie apart. */
  tBox SharedWith(const tBox& other) const {
    return {std::max(x0, other.x0), std::max(y0, other.y0), std::min(x1, other.x1),
            std::min(y1, other.y1)};
  }
  tBox Widened(int32_t by) const { return {x0 - by, y0 - by, x1 + by, y1 + by}; }
  /** Clockwise and closed. */
  tPath Ring() const { return {{x0, y0}, {x0, y1}, {x1, y1}, {x1, y0}, {x0, y0}}; }

  void Add(tPoint p) {
    *this = {std::min(x0, p.x), std::min(y0, p.y), std::max(x1, p.x), std::max(y1, p.y)};
  }
  void Add(const tPath& path) {
    for (tPoint p : path) Add(p);
  }
};

}  // namespace mapmaker
