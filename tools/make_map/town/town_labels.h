#pragma once

#include "make_map/shapes/labels.h"
#include "make_map/town/town.h"

namespace mapmaker {

/** Defines and thins all that a town shows as a point: places, exits, the names along streets and
 *  contours, the signs of highways. */
std::vector<tLabel> TownLabels(const tTown& town, tMap& map);

/** What the searches call a highway: its number where it has one. */
inline const std::string& HighwayName(const tWay& way) {
  return way.route.empty() ? way.name : way.route;
}

}  // namespace mapmaker
