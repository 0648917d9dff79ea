#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** A tide or current station of one of the kinds that assets/maps/practice_chart.txt lists, from
 *  its figures; nothing for another word. What is not given has no value. */
std::optional<tStation> StationOf(std::string_view kind, const tAttributes& figures);

/** From 1970 to 2069; without names, for the constituents that `StationOf` knows. */
tYearTable YearTable(std::vector<std::string> constituents = {});

}  // namespace chartmaker
