#include "map/chart/station_now.h"

std::optional<tTideGauge> TideNow(const tOpenChart&, int) { return {}; }

std::optional<tCurrentArrow> CurrentNow(const tOpenChart&, int) { return {}; }
