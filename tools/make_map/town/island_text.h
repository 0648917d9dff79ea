#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** A made-up island; assets/maps/practice_island.txt explains how one is described. Throws with the
 *  number of the first line that makes no sense. */
tTown ReadIsland(const std::string& path);

}  // namespace mapmaker
