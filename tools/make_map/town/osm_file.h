#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** An extract of OpenStreetMap, ".osm.pbf" or ".osm", in which nodes come before ways and ways
 *  before relations. The town is as large as its streets, and the points about them, reach. Throws when the file
 *  cannot be read. */
tTown ReadOsmTown(const std::string& path);

}  // namespace mapmaker
