#pragma once

#include "make_map/writer/geometry.h"

/** Joining and cutting regions: closed rings that are filled by parity. */
namespace mapmaker {

tPaths United(const tPaths& a, const tPaths& b);
/** Of many that may touch and overlap. */
tPaths United(const std::vector<tPaths>& regions);
tPaths Without(const tPaths& a, const tPaths& b);
tPaths Shared(const tPaths& a, const tPaths& b);
tPaths Inside(const tPaths& region, const tBox& box);
/** With round corners; narrowed by a negative amount. */
tPaths Widened(const tPaths& region, double by);
/** What of some lines lies outside a region. */
tPaths LinesOutside(const tPaths& lines, const tPaths& region);

/** Its separate pieces, each with its outside first and then its holes. */
std::vector<tPaths> Areas(const tPaths& region);

}  // namespace mapmaker
