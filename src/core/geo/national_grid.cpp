#include "core/geo/national_grid.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/geo/datum.h"
#include "core/geo/rounding.h"

namespace {

/** Germany's zones are 3 degrees wide; the millions of the easting tell which. */
constexpr double kGermanZoneWidth = 3 * kRadiansPerDegree;
constexpr double kGermanZoneOffset = 1000000;
constexpr int kLastGermanZone = 10;

tPlaneMetres GermanForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                           const tLatLon& position) {
  tLatLon zone = origin;
  double offset = 0;
  while (position.lon - zone.lon >= kGermanZoneWidth / 2 &&
         offset < kLastGermanZone * kGermanZoneOffset) {
    zone.lon += kGermanZoneWidth;
    offset += kGermanZoneOffset;
  }
  const tPlaneMetres metres = TransverseMercatorForward(ellipsoid, zone, position);
  return {metres.east + offset, metres.north};
}

tLatLon GermanInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                      const tPlaneMetres& metres) {
  tLatLon zone = origin;
  double east = metres.east;
  for (; east >= kGermanZoneOffset / 2; east -= kGermanZoneOffset) zone.lon += kGermanZoneWidth;
  return TransverseMercatorInverse(ellipsoid, zone, {east, metres.north});
}

/** Greece has a datum that the user's list lacks: so far has it to move to WGS 84. */
constexpr double kGreekDx = -199.87, kGreekDy = 74.79, kGreekDz = 246.62;

tPlaneMetres GreekForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                          const tLatLon& position) {
  return TransverseMercatorForward(ellipsoid, origin,
                                   Shifted(ellipsoid, -kGreekDx, -kGreekDy, -kGreekDz, position));
}

tLatLon GreekInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                     const tPlaneMetres& metres) {
  return Shifted(ellipsoid, kGreekDx, kGreekDy, kGreekDz,
                 TransverseMercatorInverse(ellipsoid, origin, metres));
}

constexpr auto kMercator = TransverseMercatorForward;
constexpr auto kMercatorBack = TransverseMercatorInverse;

// clang-format off
constexpr tGridDefinition kGrids[] = {
    {49, -2, {400000, -100000}, 0.9996012717, {0, 0}, {700000, 1200000}, 132, kMercator, kMercatorBack},
    {53.5, -8, {200000, 250000}, 1.000035, {0, 0}, {500000, 500000}, 81, kMercator, kMercatorBack},
    {0, 27, {3500000, 0}, 1, {2000000, 5000000}, {5000000, 9000000}, 0, kMercator, kMercatorBack},
    {0, 0, {500000, 0}, 1, {0, 4000000}, {9999999, 8000000}, 142, GermanForward, GermanInverse},
    {-41, 173, {2510000, 6023150}, 1, {1000000, 4000000}, {3999999, 7999999}, 68, NewZealandForward, NewZealandInverse},
    {0, 15.80827778, {1500000, 0}, 1, {0, 5000000}, {3000000, 9000000}, 158, kMercator, kMercatorBack},
    {46.95240556, 7.439583333, {600000, 200000}, 1, {0, 0}, {999999, 999999}, 44, SwissObliqueForward, SwissObliqueInverse},
    {0, 121, {250000, 0}, 0.9999, {0, 0}, {500000, 9000000}, 76, kMercator, kMercatorBack},
    {0, 24, {500000, 0}, 0.9996, {0, 3000000}, {1000000, 5000000}, 2, GreekForward, GreekInverse},
};
// clang-format on

/** Finland's old network lies a little turned and moved against the projection. */
constexpr double kFinnishScale = 1.0000021251, kFinnishTurn = 4.4173e-6;
constexpr double kFinnishEast = 132.49, kFinnishNorth = 132.858;

tPlaneMetres ToFinnishNetwork(const tPlaneMetres& metres) {
  const double east = kFinnishScale * metres.east + kFinnishTurn * metres.north + kFinnishEast;
  return {east, kFinnishScale * metres.north - kFinnishTurn * east + kFinnishNorth};
}

tPlaneMetres FromFinnishNetwork(const tPlaneMetres& metres) {
  const double east = metres.east - kFinnishEast, north = metres.north - kFinnishNorth;
  const double plainEast = east / kFinnishScale - kFinnishTurn * north;
  return {plainEast, north / kFinnishScale + kFinnishTurn * plainEast};
}

int32_t SaturateToInt32(double metres) {
  constexpr double kMost = std::numeric_limits<int32_t>::max();
  return RoundToInt32(std::clamp(metres, -kMost, kMost));
}

/**
 * Far from its country a projection may give any coordinate, even one in range; the antipodes of
 * Bern look like Bern. Such a coordinate doesn't lead back.
 */
bool IsSamePlace(const tLatLon& a, const tLatLon& b) {
  constexpr double kTolerance = 2 / 6.37e6;  // metres on the earth
  tLatLon off(a.lat - b.lat, a.lon - b.lon);
  off.NormaliseLongitude();
  return std::abs(off.lat) < kTolerance && std::abs(off.lon) * std::cos(b.lat) < kTolerance;
}

}  // namespace

std::span<const tGridDefinition> NationalGrids() { return kGrids; }

std::optional<tGridCoordinate> GridForward(const tEllipsoid& ellipsoid, int grid,
                                           const tLatLon& position) {
  const tGridDefinition& definition = kGrids[grid];
  tPlaneMetres metres = definition.forward(ellipsoid, definition.Origin(), position);
  metres.east = metres.east * definition.scale + definition.falseOrigin.easting;
  metres.north = metres.north * definition.scale + definition.falseOrigin.northing;
  if (grid == kFinnishGrid) metres = ToFinnishNetwork(metres);

  const tGridCoordinate coordinate{SaturateToInt32(metres.east), SaturateToInt32(metres.north)};
  const std::optional<tLatLon> back = GridInverse(ellipsoid, grid, coordinate);
  if (!back || !IsSamePlace(*back, position)) return std::nullopt;
  return coordinate;
}

std::optional<tLatLon> GridInverse(const tEllipsoid& ellipsoid, int grid,
                                   const tGridCoordinate& coordinate) {
  const tGridDefinition& definition = kGrids[grid];
  if (!definition.Contains(coordinate)) return std::nullopt;
  tPlaneMetres metres{1.0 * coordinate.easting, 1.0 * coordinate.northing};
  if (grid == kFinnishGrid) metres = FromFinnishNetwork(metres);
  return definition.inverse(ellipsoid, definition.Origin(),
                            {(metres.east - definition.falseOrigin.easting) / definition.scale,
                             (metres.north - definition.falseOrigin.northing) / definition.scale});
}
