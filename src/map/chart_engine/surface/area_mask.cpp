#include "map/chart_engine/surface/area_mask.h"

#include <algorithm>
#include <bit>

namespace chart {

tAreaMask::tAreaMask(tPoint size)
    : size(size),
      rowWords(size.x / kBits + 1),
      flips(static_cast<size_t>(rowWords) * size.y),
      bottom(size.y),
      top(0),
      left(size.x),
      right(0) {}

void tAreaMask::Add(std::span<const tPoint> points) {
  for (size_t i = 1; i < points.size(); ++i) {
    const tPoint a = points[i - 1], b = points[i];
    if (a.y < b.y)
      AddEdge(a, b);
    else
      AddEdge(b, a);
  }
}

void tAreaMask::AddEdge(tPoint low, tPoint high) {
  constexpr int kFraction = 24;
  constexpr int64_t kOne = 1 << kFraction;
  const int first = std::max(low.y, 0), end = std::min(high.y, size.y);
  if (first >= end) return;
  bottom = std::min(bottom, first);
  top = std::max(top, end);
  left = std::min(left, std::clamp(std::min(low.x, high.x), 0, size.x));
  right = std::max(right, std::clamp(std::max(low.x, high.x), 0, size.x));

  const int64_t rows = int64_t{high.y} - low.y;
  const int64_t step = rows == 1 ? 0 : (int64_t{high.x} - low.x) * kOne / rows;
  int64_t x = low.x * kOne + kOne / 2 + step * (first - int64_t{low.y});
  for (int y = first; y < end; ++y, x += step) {
    const auto column = static_cast<size_t>(std::clamp<int64_t>(x >> kFraction, 0, size.x));
    flips[static_cast<size_t>(y) * rowWords + column / kBits] ^= uint64_t{1} << column % kBits;
  }
}

void tAreaMask::Paint(tSurface& surface, tInk ink, std::optional<tTexture> texture) const {
  constexpr int kOutside = -1;
  for (int y = bottom; y < top; ++y) {
    const uint64_t* row = &flips[static_cast<size_t>(y) * rowWords];
    int start = kOutside;
    for (int word = left / kBits; word <= right / kBits; ++word) {
      for (uint64_t bits = row[word]; bits != 0; bits &= bits - 1) {
        const int x = word * kBits + std::countr_zero(bits);
        if (start != kOutside) surface.FillSpan(y, start, x, ink, texture);
        start = start == kOutside ? x : kOutside;
      }
    }
  }
}

void tAreaMask::Clear() {
  if (bottom < top) std::fill(flips.begin() + bottom * rowWords, flips.begin() + top * rowWords, 0);
  bottom = size.y;
  left = size.x;
  top = right = 0;
}

void FillPolygon(tSurface& surface, std::span<const tPoint> corners, tInk ink) {
  if (corners.empty()) return;
  tAreaMask mask(surface.Size());
  const tPoint closing[] = {corners.back(), corners.front()};
  mask.Add(corners);
  mask.Add(closing);
  mask.Paint(surface, ink);
}

}  // namespace chart
