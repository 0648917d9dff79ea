#pragma once

#include <optional>

#include "map/chart/open_chart.h"
#include "map/database/station_symbols.h"

/** The tide or the current at a station of the open chart, by the unit's clock. Nothing when it can't
 *  be predicted. They are asked at every picture. */
std::optional<tTideGauge> TideNow(const tOpenChart& chart, int object);
std::optional<tCurrentArrow> CurrentNow(const tOpenChart& chart, int object);
/** When another chart is opened. */
void ForgetStations(const tOpenChart& chart);
