#pragma once

#include "graphics/pixmap.h"
#include "graphics/raster.h"

/** Lays a picture over an area again and again. Its copies count from the surface's corner, so that
 *  neighbouring areas join, and the ground shows where it is transparent. */
inline void FillWithPicture(const tRaster& raster, const tRect& area, const tPixmap& picture) {
  const tRect in = area.And(raster.clip);
  if (in.IsEmpty()) return;
  for (int y = in.top; y <= in.bottom; ++y) {
    const tPixel* row = picture.Row(y % picture.height);
    tPixel* to = raster.At(in.left, y);
    int column = in.left % picture.width;
    for (int x = in.left; x <= in.right; ++x, ++to) {
      if (row[column] != kTransparentPixel) *to = row[column];
      if (++column == picture.width) column = 0;
    }
  }
}
