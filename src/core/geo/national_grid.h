#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "core/geo/projection.h"

struct tGridCoordinate {
  int32_t easting = 0;
  int32_t northing = 0;
};

struct tGridDefinition {
  /** Degrees. */
  double originLatitude, centralMeridian;
  tGridCoordinate falseOrigin;
  double scale;
  /** Both inside. */
  tGridCoordinate lowest, highest;
  /** The datum that goes with the grid. */
  int32_t datum;
  tPlaneMetres (*forward)(const tEllipsoid&, const tLatLon& origin, const tLatLon& position);
  tLatLon (*inverse)(const tEllipsoid&, const tLatLon& origin, const tPlaneMetres&);

  tLatLon Origin() const { return tLatLon::Degrees(originLatitude, centralMeridian); }
  bool Contains(const tGridCoordinate& coordinate) const {
    return coordinate.easting >= lowest.easting && coordinate.easting <= highest.easting &&
           coordinate.northing >= lowest.northing && coordinate.northing <= highest.northing;
  }
};

enum tGrid : int {
  kBritishGrid,
  kIrishGrid,
  kFinnishGrid,
  kGermanGrid,
  kNewZealandGrid,
  kSwedishGrid,
  kSwissGrid,
  kTaiwanGrid,
  kGreekGrid,
};
std::span<const tGridDefinition> NationalGrids();

/** Nothing outside the grid's range. The position is on the datum that the ellipsoid belongs to. */
std::optional<tGridCoordinate> GridForward(const tEllipsoid& ellipsoid, int grid,
                                           const tLatLon& position);
std::optional<tLatLon> GridInverse(const tEllipsoid& ellipsoid, int grid,
                                   const tGridCoordinate& coordinate);
