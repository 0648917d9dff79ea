#pragma once

#include <cstdint>
#include <span>

#include "core/geo/ellipsoid.h"
#include "core/geo/lat_lon.h"

/** A map datum: its figure of the earth and, in metres, how far that has to move to WGS 84. */
struct tDatum {
  tEllipsoidName ellipsoid;
  int16_t dx, dy, dz;
  const char* name;
};

/** The user's choices; a datum is known by its row. Row 0 is WGS 84. */
std::span<const tDatum> Datums();

/** A row that isn't there, from a damaged setting, stands for WGS 84 here and below. */
const tDatum& DatumAt(int32_t row);
const tEllipsoid& EllipsoidOfDatum(int32_t row);

/** At sea level, good to the few metres that the shifts themselves are good for. */
void Wgs84ToDatum(int32_t row, tLatLon& position);
void DatumToWgs84(int32_t row, tLatLon& position);
/** The same place on the same figure, with so many metres added to its x, y and z. */
tLatLon Shifted(const tEllipsoid& figure, double dx, double dy, double dz, tLatLon position);
