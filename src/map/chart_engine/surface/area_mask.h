#pragma once

#include "graphics/parity_mask.h"
#include "map/chart_engine/surface/surface.h"

namespace chart {

struct tFill {
  tInk ink;
  std::optional<tTexture> texture = {};
};

/** Fills areas of any number of rings on a surface, by the even-odd rule. What lies outside the
 *  surface costs nothing, and areas that share an edge neither overlap nor leave a gap. */
class tAreaMask {
 public:
  explicit tAreaMask(tSurface& surface);

  /** Some edges of a ring, in any order and direction. */
  void Add(std::span<const tPoint> points);
  /** One over the other. The next area can begin. */
  void Paint(std::span<const tFill> fills);

 private:
  tSurface& surface;
  tParityMask mask;
};

/** A closed figure, such as the outline of a map. */
void FillPolygon(tSurface& surface, std::span<const tPoint> corners, tInk ink);

}  // namespace chart
