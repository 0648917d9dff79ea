#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** An extract of OpenStreetMap, ".osm.pbf" or ".osm", in any order. The town ends where the file
 *  says that it does, else with its streets, canals, piers and the points about them. Throws when
 *  the file cannot be read. */
tTown ReadOsmTown(const std::string& path);

}  // namespace mapmaker
