#pragma once

#include "make_chart/source/chart.h"
#include "make_map/shapes/regions.h"

/** Reckoning with regions: closed rings that are filled by parity. */
namespace chartmaker {

bool Covers(const tPaths& region, tPoint point);

tBox BoxOf(const tPaths& paths);
/** In the middle of the widest stretch of an area along some parallels, and that stretch. */
std::pair<tPoint, int> Heart(const tPaths& area);
/** Where a region begins and ends along a parallel, from west to east. */
std::vector<int> Crossings(const tPaths& region, int y);

}  // namespace chartmaker
