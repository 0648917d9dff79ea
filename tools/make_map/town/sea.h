#pragma once

#include "make_map/writer/geometry.h"

namespace mapmaker {

/** The rings of the sea in a box, from pieces of coastline that have the water on their right. A
 *  coast that ends inside the box goes on to the nearest border. */
tPaths SeaRings(tPaths coastlines, const tBox& box);

}  // namespace mapmaker
