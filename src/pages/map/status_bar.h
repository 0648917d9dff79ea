#pragma once

#include "graphics/canvas.h"
#include "pages/map/map_layout.h"

/** Position and range at the foot of a map. Where there is no room for both, or no bar at all, the
 *  range stands in the map's corner. */
struct tStatusBar {
  tString position, range, unit;
  bool isChartScale = false;
  /** Once it was too narrow the range stays in the corner, lest it jump to and fro. */
  bool isTooNarrow = false;

  void Draw(tCanvas& canvas, const tMapLayout& layout, bool showsPosition);
};
