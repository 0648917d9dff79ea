#pragma once

#include "make_chart/shapes/raster.h"

namespace chartmaker {

/** A legacy chart has no areas: the unit draws the coast and floods the land from seeds. In units. */
struct tLegacyLand {
  /** Closed rings, and the piers that stand out from them. */
  tPaths coast;
  tPath seeds;
};

tLegacyLand LandOf(const tMap& map, const tRaster& raster);

}  // namespace chartmaker
