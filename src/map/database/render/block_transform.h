#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "core/geo/view_transform.h"
#include "core/kernel_lock.h"
#include "map/database/at5/section.h"
#include "map/database/at5/styles.h"
#include "map/database/at5/vertex_block.h"

/** A piece of a line that is long enough to be seen. */
struct tPathPiece {
  tPlanePoint from, to;
  /** The same in fractions of pixels, for its length and direction. */
  std::int64_t stepX, stepY;
  /** The vertex at which it ends. */
  int vertex;
  /** False after the pen was lifted. */
  bool isDrawn;
};

/** Turns the vertices of one section into the pixels of one view, in whole numbers only. */
class tBlockTransform {
 public:
  tBlockTransform(const tViewTransform& view, const tAT5Section& section);

  /** Bits behind the point: 4 to 16, the fewer the more pixels the section is high. */
  int Shift() const { return shift; }

  /** Calls take(tPathPiece) along a line or ring, merging steps until they make a pixel. A style
   *  with a local scale lets figures keep their size. */
  void Trace(const tAT5VertexBlock& line, const tAT5LineStyleAttributes& style, auto take) const {
    if (line.Count() < 2) return;
    const bool isLocal = line.mode != line.kOnMap && style.hasLocalScale;
    const tMatrix matrix = isLocal ? LocalMatrix(line, style.localScale) : MatrixFor(line.scale);
    const std::int64_t one = std::int64_t{1} << shift;
    tFixed pen = WorldToBlockPixel(line.Start());
    bool isLifted = false;
    int i = 1;
    if (isLocal) {
      isLifted = line.points[i] == tMercatorPoint();
      pen = Moved(pen, matrix.Step(line.points[i++]));
    }
    tPlanePoint from = Pixel(pen);
    tFixed gathered;
    for (const int last = line.Count() - 1; i <= last; ++i) {
      const tFixed step = matrix.Step(line.points[i]);
      const bool lifts = line.points[i] == tMercatorPoint();
      gathered = {gathered.x + step.x, gathered.y + step.y};
      if (std::abs(gathered.x) >= one || std::abs(gathered.y) >= one || isLifted ||
          (lifts ? gathered.x || gathered.y : i == last)) {
        KernelSafePoint();
        pen = Moved(pen, gathered);
        const tPlanePoint to = Pixel(pen);
        take(tPathPiece{from, to, gathered.x, gathered.y, i, !isLifted});
        from = to;
        gathered = {};
      }
      isLifted = lifts;
    }
  }

 private:
  /** Nothing goes beyond this, in pixels or in a matrix: so no product of a damaged map overflows. */
  static constexpr std::int64_t kLargest = 1 << 29;

  struct tFixed {
    std::int64_t x = 0, y = 0;
  };
  /** Fractions of pixels for a unit of the map. */
  struct tMatrix {
    std::int64_t xCos, xSin, yCos, ySin;
    tFixed Step(const tMercatorPoint& by) const {
      return {by.x * xCos - by.y * xSin, -by.y * yCos - by.x * ySin};
    }
  };

  tFixed WorldToBlockPixel(const tMercatorPoint& world) const;
  tMatrix MatrixFor(int scale) const;
  tMatrix LocalMatrix(const tAT5VertexBlock& line, std::int32_t localScale) const;
  tFixed Moved(tFixed pen, tFixed by) const {
    const std::int64_t limit = kLargest << shift;
    return {std::clamp(pen.x + by.x, -limit, limit), std::clamp(pen.y + by.y, -limit, limit)};
  }
  tPlanePoint Pixel(tFixed pen) const {
    return {static_cast<std::int32_t>(pen.x >> shift), static_cast<std::int32_t>(pen.y >> shift)};
  }

  const tViewTransform& view;
  const int resolution;
  int shift = 16;
  tFixed centre;
  tMatrix ofSection;
};
