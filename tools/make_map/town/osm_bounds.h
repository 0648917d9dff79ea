#pragma once

#include <istream>

#include "make_map/writer/geometry.h"

namespace mapmaker {

/** What an extract of OpenStreetMap, ".osm.pbf" or ".osm", says it holds all of. Beyond it lie the far
 *  ends of what reaches out, without all that is about them. Empty when the file does not tell.
 *  Throws std::runtime_error when it holds places that lie apart. */
tBox OsmBounds(std::istream& file);

}  // namespace mapmaker
