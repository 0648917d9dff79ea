#pragma once

#include <algorithm>
#include <cstdint>

constexpr uint32_t CeilDivide(uint64_t value, uint64_t by) {
  return static_cast<uint32_t>((value + by - 1) / by);
}
constexpr uint32_t CeilShift(uint64_t value, uint32_t by) {
  return static_cast<uint32_t>((value + (uint64_t{1} << by) - 1) >> by);
}

/** [x0, x1) x [y0, y1) on one of the codec's grids. */
struct tJ2kRect {
  uint32_t x0 = 0, y0 = 0, x1 = 0, y1 = 0;

  constexpr uint32_t Width() const { return x1 - x0; }
  constexpr uint32_t Height() const { return y1 - y0; }
  constexpr uint64_t Area() const { return uint64_t{Width()} * Height(); }
  constexpr bool IsEmpty() const { return x0 >= x1 || y0 >= y1; }
  /** Never turned inside out: apart from each other gives an empty one. */
  constexpr tJ2kRect Clipped(const tJ2kRect& to) const {
    tJ2kRect r{std::max(x0, to.x0), std::max(y0, to.y0), std::min(x1, to.x1), std::min(y1, to.y1)};
    r.x1 = std::max(r.x0, r.x1);
    r.y1 = std::max(r.y0, r.y1);
    return r;
  }
  /** The same area on a grid that is coarser by these factors. */
  constexpr tJ2kRect Divided(uint64_t dx, uint64_t dy) const {
    return {CeilDivide(x0, dx), CeilDivide(y0, dy), CeilDivide(x1, dx), CeilDivide(y1, dy)};
  }
  constexpr tJ2kRect Wider(uint32_t margin) const {
    return {x0 - std::min(x0, margin), y0 - std::min(y0, margin), x1 + margin, y1 + margin};
  }
  constexpr bool operator==(const tJ2kRect&) const = default;
};
