#pragma once

#include "make_map/town/town.h"

namespace mapmaker {

struct tPlacedExit {
  const tTownExit* exit;
  /** Map metres along the highway. */
  double along = 0;
};

/** Puts the exits of a highway into the order in which one comes to them: by their numbers, or along the
 *  road, eastward or northward, when one has none. True when it runs more to the east. */
bool PutInOrder(std::vector<tPlacedExit>& exits, const tPaths& highway);

/** Each side of a highway has a junction of its own for what the signs call one exit. */
void JoinSides(std::vector<tPlacedExit>& exits);

}  // namespace mapmaker
