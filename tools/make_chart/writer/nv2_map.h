#pragma once

#include "make_chart/writer/nv2_records.h"

namespace chartmaker {

/** Appends a map's edges, features, layers and header, and gives the position of the header. */
size_t AppendMap(tBytes& file, const tMap& map, tTextPool& texts);

}  // namespace chartmaker
