#pragma once

#include <optional>

#include "map/search/records.h"

/** The exits of highways, in their order along it, from all maps that have it. On the caller's task. */

struct tNextExit : tExitEntry {
  /** The heading is against the order of the exits. */
  bool isReversed = false;
};
/** The nearest exit; with a heading (radians, true) the next one ahead. Nothing when no map has the
 *  highway, or it has no exits. */
std::optional<tNextExit> FindNextExit(const tMercatorPoint& position, std::optional<double> heading,
                                      const tMapSearchKey& highway);

std::vector<tExitEntry> ListHighwayExits(const tMapSearchKey& highway);

tHighwayExit FindExitDetails(const tExitReference& exit);
/** Of an object that was found on the map. Names no exit when it is none. */
tExitReference FindExitReference(const tSharedHandle& object);

/** The nearest highway within 240 km of the map. */
std::optional<tMapSearchKey> FindNearestHighway(const tMercatorPoint& position);
