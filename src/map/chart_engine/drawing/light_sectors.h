#pragma once

#include <cmath>
#include <optional>

#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/surface/surface.h"

namespace chart {

/** Where a light is seen from: bearings towards it, clockwise from the first to the second. */
struct tLightSector {
  std::optional<double> from, to;
  uint8_t colour = kWhiteSector;
  bool faint = false;

  /** Nothing for a light that has no sectors. */
  static std::optional<tLightSector> Of(tAttributes& light);

  bool IsAllRound() const { return !from || !to || std::fmod(*to - *from, 360) == 0; }
};

/** Those of all lights at one place, on a picture that is turned by so many degrees. */
void DrawLightSectors(tSurface& surface, tPoint at, std::span<const tLightSector> sectors,
                      double rotation);

}  // namespace chart
