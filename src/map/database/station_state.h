#pragma once

#include <optional>

#include "map/database/at5/library.h"
#include "map/database/info_record.h"

struct tTideState;

tTideGauge GaugeOf(const tTideState& state);

/** Nothing for a point that is no station. */
std::optional<tAT5StationSource> StationOf(const tAT5Library& library,
                                           const tAT5PointFeature& point);

/** By the unit's clock. Nothing when the station's records are damaged, or do not tell. */
std::optional<tTideGauge> TideNowAt(const tAT5StationSource& station);
std::optional<tCurrentArrow> CurrentNowAt(const tAT5StationSource& station);
