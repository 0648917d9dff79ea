#pragma once

#include "make_map/writer/geometry.h"

namespace mapmaker {

/** Where a coast ends inside the box, a piece is missing: it goes on at the nearest beginning, unless
 *  the border is much nearer. */
tPaths WithoutGaps(tPaths coastlines, const tBox& box);

/** The rings of the sea in a box, from pieces of coastline that have the water on their right. A
 *  coast that ends inside the box goes on to the nearest border. */
tPaths SeaRings(tPaths coastlines, const tBox& box);

/** A grid over the box. */
tPath PlacesAllOver(const tBox& box);

/** The same as for the sea from shores that may run either way: the water lies on that side of them
 *  where the islands are. Without any, they bend round it, unless more `dry` places say otherwise. */
tPaths WaterRings(tPaths shores, tPaths islands, const tBox& box, const tPath& dry);

double ShareUnder(const tPaths& water, const tPath& dry);

}  // namespace mapmaker
