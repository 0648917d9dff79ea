#pragma once

#include <cstdint>
#include <optional>

#include "core/geo/ellipsoid.h"
#include "core/geo/lat_lon.h"

struct tUtmCoordinate {
  int32_t easting = 0;
  /** South of the equator it counts from 10000000. */
  int32_t northing = 0;
  int16_t zone = 1;
  bool northern = true;
};

/** Nothing beyond 80 degrees south and 84 degrees north. */
std::optional<tUtmCoordinate> UtmForward(const tEllipsoid& ellipsoid, const tLatLon& position);

tLatLon UtmInverse(const tEllipsoid& ellipsoid, const tUtmCoordinate& utm);

/**
 * Whether the grid gives the position in this zone. Whole metres may lie just over the edge of the
 * zone that they were written in; they still belong to it.
 */
bool IsInUtmZone(const tLatLon& position, int zone);
