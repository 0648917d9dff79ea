#include "graphics/parity_mask.h"

void tParityMask::Begin(const tRect& newRegion) {
  // Taking the spans leaves nothing behind: only what was begun and never filled is cleared.
  TakeSpans([](int, int, int) {});
  region = newRegion;
  firstRow = region.bottom + 1;
  lastRow = region.top - 1;
  wordsPerRow = region.IsEmpty() ? 0 : (region.Width() + 63) / 64;
  bits.resize(region.IsEmpty() ? 0 : static_cast<std::size_t>(wordsPerRow) * region.Height());
}

void tParityMask::AddEdge(int x1, int y1, int x2, int y2) {
  if (y1 == y2 || region.IsEmpty()) return;
  if (y1 > y2) {
    std::swap(x1, x2);
    std::swap(y1, y2);
  }
  const int top = std::max(y1, region.top);
  const int bottom = std::min(y2 - 1, region.bottom);
  if (top > bottom) return;

  // x runs in 1/2^24 pixels; the half puts a crossing in the middle of two pixels on the right one.
  const std::int64_t slope =
      ((static_cast<std::int64_t>(x2) - x1) << 24) / (static_cast<std::int64_t>(y2) - y1);
  std::int64_t x = (static_cast<std::int64_t>(x1) << 24) + (1 << 23) +
                   slope * (static_cast<std::int64_t>(top) - y1);
  std::uint64_t* row = &bits[static_cast<std::size_t>(top - region.top) * wordsPerRow];
  for (int y = top; y <= bottom; ++y, x += slope, row += wordsPerRow) {
    const std::int64_t column = std::max<std::int64_t>((x >> 24) - region.left, 0);
    if (column < region.Width()) row[column / 64] ^= std::uint64_t{1} << (column % 64);
  }
  firstRow = std::min(firstRow, top);
  lastRow = std::max(lastRow, bottom);
}
