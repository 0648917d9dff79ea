#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

/** The unit fills all areas of one layer and colour together, by parity: a dock that lies over its
 *  river would come out as land. So of areas of one layer that overlap, each gets a tier of its own.
 *  Where there are more than tiers, one loses what another covers. Buildings are too many to compare,
 *  and stay as they are. */
void PutOverlapsInTiers(std::vector<tTownArea>& areas);

}  // namespace mapmaker
