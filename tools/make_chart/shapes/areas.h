#pragma once

#include "make_chart/source/chart.h"

/** Reckoning with regions: closed rings that are filled by parity. */
namespace chartmaker {

tPaths United(const tPaths& a, const tPaths& b);
/** Of many that may touch and overlap. */
tPaths United(const std::vector<tPaths>& regions);
tPaths Without(const tPaths& a, const tPaths& b);
tPaths Inside(const tPaths& region, const tBox& box);
/** With round corners; narrowed by a negative amount. */
tPaths Widened(const tPaths& region, double by);
/** What of some lines lies outside a region. */
tPaths LinesOutside(const tPaths& lines, const tPaths& region);

/** Its separate pieces, each with its outside first and then its holes. */
std::vector<tPaths> Areas(const tPaths& region);
bool Covers(const tPaths& region, tPoint point);

tBox BoxOf(const tPaths& paths);
/** In the middle of the widest stretch of an area along some parallels, and that stretch. */
std::pair<tPoint, int> Heart(const tPaths& area);
/** Where a region begins and ends along a parallel, from west to east. */
std::vector<int> Crossings(const tPaths& region, int y);

}  // namespace chartmaker
