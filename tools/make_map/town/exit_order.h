#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

struct tPlacedExit {
  const tTownExit* exit;
  /** Map metres along the highway. */
  double along = 0;
  /** Where one leaves the highway, on both sides. */
  tPath ramps{};
};

/** Puts the exits of a highway into the order in which one comes to them on the way east or north: by
 *  their numbers or along the road, whichever way is shorter. True when it runs more to the east. */
bool PutInOrder(std::vector<tPlacedExit>& exits, const tPaths& highway);

/** What an exit's place makes of its order, of 16 bits. It is the same in every map, so that the exits of
 *  neighbouring ones come one after the other. */
int OrderAt(tPoint at, bool runsEast);

/** Each side of a highway has a junction of its own for what the signs call one exit. */
void JoinSides(std::vector<tPlacedExit>& exits);

}  // namespace mapmaker
