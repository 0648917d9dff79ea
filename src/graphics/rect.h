#pragma once

#include <algorithm>

#include "core/geo/screen_point.h"

/** Width and height in pixels. */
struct tSize {
  int width = 0;
  int height = 0;

  constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
  constexpr bool operator==(const tSize&) const = default;
};

/** Keeps a coordinate within bounds in which adding and subtracting sizes is safe. */
constexpr int Near(int coordinate) { return std::clamp(coordinate, -(1 << 24), 1 << 24); }

/** Pixels from one corner to the other, both included. */
struct tRect {
  int left = 0;
  int top = 0;
  int right = -1;
  int bottom = -1;

  static constexpr tRect At(tScreenPoint corner, tSize size) {
    return {corner.x, corner.y, corner.x + size.width - 1, corner.y + size.height - 1};
  }

  constexpr int Width() const { return right - left + 1; }
  constexpr int Height() const { return bottom - top + 1; }
  constexpr bool IsEmpty() const { return right < left || bottom < top; }
  constexpr bool Contains(int x, int y) const {
    return x >= left && x <= right && y >= top && y <= bottom;
  }
  constexpr bool Contains(const tRect& other) const {
    return other.left >= left && other.right <= right && other.top >= top && other.bottom <= bottom;
  }
  constexpr tRect Shrunk(int by) const { return {left + by, top + by, right - by, bottom - by}; }
  constexpr tRect And(const tRect& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }
  constexpr bool operator==(const tRect&) const = default;
};
