#pragma once

#include "make_chart/shapes/raster.h"

namespace chartmaker {

/** A legacy chart has no areas: the unit draws the coast and floods the land from seeds. In units. */
struct tLegacyLand {
  /** Filled by parity. */
  tPaths area;
  /** Its rings, and the lines of what a boat can hit or nobody surveyed. These belong here since the unit
   *  draws the coast whatever it is told to hide. */
  tPaths coast;
  tPath seeds;

  /** In the middle of what of a feature lies outside the land, if anything does. */
  std::optional<tPoint> PlaceInWater(const tFeature& feature, const tRaster& raster) const;
};

tLegacyLand LandOf(const tMap& map, const tRaster& raster);

}  // namespace chartmaker
