#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "core/geo/view_transform.h"
#include "core/kernel_lock.h"
#include "graphics/canvas.h"

/** Samples that cover a rectangle of the world: row by row from the south, each from the west. With
 *  fewer samples than its size says, nothing is drawn. */
template <class T>
struct tWorldRaster {
  tMercatorRect place;
  tSize size;
  std::span<const T> samples;
};

/** These write the pixels of the canvas's surface, whatever its clip, turned as the view is. */
void DrawGreyRaster(tCanvas& canvas, const tViewTransform& view,
                    const tWorldRaster<std::uint8_t>& raster);
/** Samples are RGB565. Between them the colours flow into each other. */
void DrawColourRaster(tCanvas& canvas, const tViewTransform& view,
                      const tWorldRaster<std::uint16_t>& raster);

/** Samples are heights: metres + 512 in the low 14 bits, the shade in the two above. */
struct tTerrainShading {
  int base = 0;  // height of the lowest colour, as in a sample
  int step = 0;  // from one colour of the ramp to the next
  int window = 0;
  /** Of height, base, step, the shade's bits, and the height above which all is snow. */
  tPixel (*colourOf)(int, int, int, int, int) = nullptr;
};
void DrawTerrainRaster(tCanvas& canvas, const tViewTransform& view,
                       const tWorldRaster<std::uint16_t>& raster, const tTerrainShading& shading);
/** Into the view's table of heights, which must be there. */
void CopyHeightRaster(const tViewTransform& view, const tWorldRaster<std::uint16_t>& raster);

/** Finds for each pixel of a view the sample of a raster that lies under it. */
class tRasterWalk {
 public:
  tRasterWalk(const tViewTransform& view, const tMercatorRect& place, tSize size);

  /** Calls convert(pixel, sample) for each pixel of the picture that the raster covers. */
  template <class T, class tOut>
  void Fill(std::span<const T> samples, tOut* picture, tSize pictureSize, int stride,
            auto convert) const {
    if (size.IsEmpty() || samples.size() < std::size_t(size.width) * size.height) return;
    const int width = std::min(screen.width, pictureSize.width);
    for (int y = 0; y < std::min(screen.height, pictureSize.height); ++y) {
      KernelSafePoint();
      auto [x, end, at] = Run(y, width);
      tOut* row = picture + std::ptrdiff_t{y} * stride;
      for (; x < end; ++x, at.column += across.column, at.row += across.row) {
        convert(row[x], samples[(at.row >> kFraction) * size.width + (at.column >> kFraction)]);
      }
    }
  }

  /** Each pixel is mixed of the four samples around it. */
  void FillMixed(std::span<const tPixel> samples, const tPixmap& picture) const;

 private:
  /** Enough for the seams of tiles to meet when one sample covers the whole screen. */
  static constexpr int kFraction = 24;
  struct tFixed {
    std::int64_t column = 0, row = 0;
  };
  struct tRun {
    int x, end;
    tFixed at;
  };
  /** The pixels of a row that lie on the raster. */
  tRun Run(int y, int width) const;

  tSize screen, size;
  tFixed start, across, down;
};
