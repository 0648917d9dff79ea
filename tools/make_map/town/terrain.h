#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

struct tContour {
  double metres;
  tPath ring;
};

/** Heights that run evenly from each contour to the next. The shores are contours of 0 m. */
tTerrain TerrainOf(const std::vector<tContour>& contours);

}  // namespace mapmaker
