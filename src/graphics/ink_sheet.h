#pragma once

#include <span>
#include <vector>

#include "graphics/raster.h"

/** Ink values (0 to 32) put together lying flat, to be drawn turned. */
class tInkSheet {
 public:
  /** The box lies about the point that the sheet is turned around. */
  explicit tInkSheet(const tRect& box);

  /** Lays a smaller box of ink on the sheet; the stronger value stays. */
  void Add(int left, int top, int width, std::span<const std::uint8_t> ink);
  /** Anticlockwise about (x, y). */
  void DrawTurned(const tRaster& raster, int x, int y, int degrees, tPixel colour) const;

 private:
  int At(int column, int row) const {
    const bool inside = column >= 0 && column < box.Width() && row >= 0 && row < box.Height();
    return inside ? values[static_cast<std::size_t>(row) * box.Width() + column] : 0;
  }

  const tRect box;
  std::vector<std::uint8_t> values;
};
