#include "map/chart_engine/surface/surface.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "core/kernel_lock.h"
#include "graphics/assets/fill_pattern.h"

namespace chart {

void tSurface::Reset(tPoint newSize, uint8_t colour) {
  size = {std::max(newSize.x, 0), std::max(newSize.y, 0)};
  pixels.clear();
  pixels.reserve(static_cast<size_t>(size.x) * size.y);
  for (int y = 0; y < size.y; ++y) {
    KernelSafePoint();  // memory that is touched for the first time comes slowly
    pixels.insert(pixels.end(), size.x, colour);
  }
}

void tSurface::FillSpan(int y, int left, int right, tInk ink, std::optional<tTexture> texture) {
  left = std::max(left, 0);
  right = std::min(right, size.x);
  if (y < 0 || y >= size.y || left >= right) return;
  uint8_t* const row = Row(y).data();
  if (!texture) {
    if (ink.op == tRasterOp::Replace)
      std::memset(row + left, ink.colour, right - left);
    else
      std::transform(row + left, row + right, row + left, [&](uint8_t p) { return ink.On(p); });
    return;
  }

  const tFillPattern* pattern = tFillPattern::Find(texture->pattern);
  if (!pattern || texture->variant >= pattern->variants) return;
  const int width = pattern->width, rowBytes = (width + 7) / 8, padding = rowBytes * 8 - width;
  const uint8_t* bits = &pattern->Bits()[texture->variant * pattern->bytesPerVariant +
                                         (size.y - 1 - y) % pattern->height * rowBytes];
  // Textures are mostly ground: go from mark to mark, and repeat each along the row.
  for (int byte = 0; byte < rowBytes; ++byte) {
    for (unsigned marks = bits[byte]; marks != 0; marks &= marks - 1) {
      const int column = byte * 8 + std::countr_zero(marks) - padding;
      for (int x = (left - column + width - 1) / width * width + column; x < right; x += width)
        row[x] = ink.On(row[x]);
    }
  }
}

void tSurface::FillBox(const tBox& box, tInk ink) {
  for (int y = std::max(box.low.y, 0); y <= std::min(box.high.y, size.y - 1); ++y)
    FillSpan(y, box.low.x, box.high.x + 1, ink);
}

void tSurface::Copy(const tSurface& source, const tBox& from, tPoint to, tRasterOp op) {
  for (int y = std::max(from.low.y, 0); y <= std::min(from.high.y, source.size.y - 1); ++y) {
    for (int x = std::max(from.low.x, 0); x <= std::min(from.high.x, source.size.x - 1); ++x)
      Plot(tPoint{x, y} - from.low + to, {source.Row(y)[x], op});
  }
}

bool tSurface::Flood(tPoint seed, uint8_t colour) {
  constexpr size_t kMostWaiting = 1000;
  std::vector<tPoint> waiting;
  if (Contains(seed)) waiting.push_back(seed);
  const auto isOpen = [&](uint8_t pixel) { return pixel != colour; };
  while (!waiting.empty()) {
    KernelSafePoint();
    const tPoint start = waiting.back();
    waiting.pop_back();
    const auto row = Row(start.y);
    if (!isOpen(row[start.x])) continue;
    const auto left = std::find(row.rend() - start.x, row.rend(), colour).base() - row.begin();
    const auto right = std::find(row.begin() + start.x, row.end(), colour) - row.begin();
    std::fill(row.begin() + left, row.begin() + right, colour);

    for (const int y : {start.y + 1, start.y - 1}) {
      if (y < 0 || y >= size.y) continue;
      const auto begin = Row(y).begin(), end = begin + right;
      for (auto run = begin + left; (run = std::find_if(run, end, isOpen)) != end;
           run = std::find(run, end, colour)) {
        waiting.push_back({static_cast<int32_t>(run - begin), y});
        if (waiting.size() == kMostWaiting) return false;
      }
    }
  }
  return true;
}

}  // namespace chart
