#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** Gives each lake's name a place where the lake is widest. A river has its name along its line. */
void PlaceLakeNames(tTown& town);

}  // namespace mapmaker
