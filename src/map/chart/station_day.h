#pragma once

#include "core/text/string.h"
#include "map/chart_engine/tides/predictions.h"
#include "tides/current_station.h"
#include "tides/tide_station.h"

struct tChartObjectInfo;

/** A day at a station of the open chart, for the tide and current screens. `local` is any moment of
 *  that day, by a clock that is `offset` seconds ahead of UTC. The curve has `points` points, from 1 to
 *  799, over the 25 hours from midnight. The day is empty when the station can't be predicted, and the
 *  name too when its chart has gone. */
template <class tDay>
struct tChartStationDay {
  tString name;
  tDay day;
};
tChartStationDay<tTideDay> PredictChartTideStation(const tChartObjectInfo& station, tTideTime local,
                                                   std::int32_t offset, int points);
tChartStationDay<tCurrentDay> PredictChartCurrentStation(const tChartObjectInfo& station,
                                                         tTideTime local, std::int32_t offset,
                                                         int points);

/** The same from a prediction. The tide's events are the turns of its curve; where it has no high
 *  or no low, one end of the day stands in. */
tTideDay TideDayOf(chart::tTide& tide, tTideTime local, int points);
tCurrentDay CurrentDayOf(chart::tCurrent& current, tTideTime local, int points);

/** A local time, that many seconds ahead of UTC, as the engine counts it. */
chart::tOccasion OccasionOf(tTideTime local, std::int32_t offset);
/** kNoCurrentDirection when it is not known. */
float DirectionOf(const chart::tStream& stream);
