#pragma once

#include "make_chart/source/chart.h"

/** What a cell would lose by becoming a map. */
namespace chartmaker {

/** A map is a rectangle and hides what lies below it, while cells have any outline and interlock.
 *  So what a cell leaves out of its rectangle is taken from the other cells, and what none of them
 *  has becomes an unsurveyed area: it must not pass for open water. */
void FillRectangles(std::vector<tMap>& maps);

/** An islet, a wreck or a pier that is thinner than the map's units becomes a point or a line. */
void KeepSmallDangers(tMap& map);

}  // namespace chartmaker
