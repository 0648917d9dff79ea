#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** Gives the pieces of named roads the numbers of the houses beside them, and their place. A step
 *  holds one range of numbers for each side, so long steps are cut up where there are houses. */
void NumberHouses(const std::vector<tRoadRecord*>& roads, const std::vector<tHouse>& houses);

}  // namespace mapmaker
