#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** An S-57 cell: one GeoJSON feature a line, with `class` and the attributes as its properties and
 *  soundings as points of three numbers. Left out are the classes that the catalogue lacks, and
 *  what only describes the cell itself. */
tMap ReadCell(const std::string& path);

}  // namespace chartmaker
