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

}  // namespace mapmaker
