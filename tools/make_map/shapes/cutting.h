#pragma once

#include "make_map/writer/geometry.h"

namespace mapmaker {

enum class tFigure { Lines, Rings };

/** A straight cut through the whole map: `&tPoint::x` for one that runs north and south. */
struct tCut {
  int32_t tPoint::*axis;
  int32_t at;
};

struct tHalves {
  tPaths below, above;
};

/** Rings, which are closed and filled by parity, are closed again along the cut: both halves get
 *  the same edges there, and no edge comes twice. */
tHalves Split(tPaths paths, tFigure figure, tCut cut);

/** What lies inside the box. */
tPaths Clipped(tPaths paths, tFigure figure, const tBox& box);

}  // namespace mapmaker
