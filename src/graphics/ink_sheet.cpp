#include "graphics/ink_sheet.h"

#include <cmath>
#include <numbers>

namespace {

/** Cuts from..to down to where `start + slope * i` lies between low and high. */
void KeepBetween(double start, double slope, double low, double high, double& from, double& to) {
  if (std::fabs(slope) < 1e-9) {
    if (start < low || start > high) to = from - 1;
    return;
  }
  const double a = (low - start) / slope, b = (high - start) / slope;
  from = std::max(from, std::min(a, b));
  to = std::min(to, std::max(a, b));
}

}  // namespace

tInkSheet::tInkSheet(const tRect& box)
    : box(box), values(static_cast<std::size_t>(box.Width()) * box.Height()) {}

void tInkSheet::Add(int left, int top, int width, std::span<const std::uint8_t> ink) {
  for (int i = 0; i < static_cast<int>(ink.size()); ++i) {
    const int x = left + i % width, y = top + i / width;
    if (!box.Contains(x, y)) continue;
    auto& value = values[static_cast<std::size_t>(y - box.top) * box.Width() + (x - box.left)];
    value = std::max(value, ink[i]);
  }
}

void tInkSheet::DrawTurned(const tRaster& raster, int x, int y, int degrees, tPixel colour) const {
  const double angle = degrees * std::numbers::pi / 180;
  // In 65,536ths, so that quarter turns come out exactly.
  const auto stepX = static_cast<std::int64_t>(std::lround(std::cos(angle) * 65536));
  const auto stepY = static_cast<std::int64_t>(std::lround(std::sin(angle) * 65536));
  const int reach =
      static_cast<int>(std::hypot(std::max(std::abs(box.left), std::abs(box.right)),
                                  std::max(std::abs(box.top), std::abs(box.bottom)))) +
      2;
  const tRect in = tRect{x - reach, y - reach, x + reach, y + reach}.And(raster.clip);
  for (int row = in.top; row <= in.bottom; ++row) {
    // Where this row of the screen begins on the sheet, and the part of it that crosses the sheet.
    const std::int64_t startU = -(row - y) * stepY - (std::int64_t{box.left} << 16);
    const std::int64_t startV = (row - y) * stepX - (std::int64_t{box.top} << 16);
    double from = in.left - x, to = in.right - x;
    KeepBetween(startU, stepX, -65536, box.Width() * 65536.0, from, to);
    KeepBetween(startV, stepY, -65536, box.Height() * 65536.0, from, to);
    const int last = static_cast<int>(std::floor(to));
    for (int i = static_cast<int>(std::ceil(from)); i <= last; ++i) {
      const std::int64_t u = startU + i * stepX, v = startV + i * stepY;
      const int column = static_cast<int>(u >> 16), line = static_cast<int>(v >> 16);
      const int partU = static_cast<int>(u >> 11 & 31), partV = static_cast<int>(v >> 11 & 31);
      const int upper = At(column, line) * (32 - partU) + At(column + 1, line) * partU;
      const int lower = At(column, line + 1) * (32 - partU) + At(column + 1, line + 1) * partU;
      raster.Mix(x + i, row, colour, (upper * (32 - partV) + lower * partV + 512) >> 10);
    }
  }
}
