#pragma once

#include "core/geo/mercator.h"
#include "make_map/shapes/labels.h"

namespace mapmaker {

/** The built-in map, from the files of the Debian packages in scripts/packages.txt, and assets/tides. */
tMap WorldMap();

/** To 85 degrees north and south. */
constexpr tBox kWorld{-kMercatorMaxX, -19941000, kMercatorMaxX, 19941000};
/** The renderer takes a section's corners the short way round, so none is wider than this. */
constexpr int kSectionWidth = kMercatorPeriod / 6;

/** Its parts. Those that give labels have defined them, and leave it to the caller to place them. */
void AddWaterAndLines(tMap& map);
void AddSatellitePicture(tMap& map);
std::vector<tLabel> DefineCities(tMap& map);
std::vector<tLabel> DefineStations(tMap& map);

}  // namespace mapmaker
