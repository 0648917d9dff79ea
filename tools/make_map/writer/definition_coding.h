#pragma once

#include "make_map/writer/bytes.h"
#include "make_map/writer/map.h"

namespace mapmaker {

/** The tables of a map's symbols and definitions, each with its records behind it. A definition
 *  for grids inside blocks follows the map's own. */
tBytes SymbolTable(const tMap& map);
tBytes DefinitionTable(const tMap& map);

}  // namespace mapmaker
