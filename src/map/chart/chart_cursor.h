#pragma once

#include "map/chart/chart_window.h"
#include "map/chart/open_chart.h"
#include "map/database/chart_questions.h"
#include "map/database/cursor_query.h"

/** A port or a station near the cursor; else the features there, or the aid of a legacy chart. */
tCursorAnswer ChartAtCursor(const tOpenChart& chart, const tChartWindow& window,
                            const tCursorQuery& query);

/** All that an answer about features holds, a group for each; nothing for any other object. */
std::optional<tChartDetails> FeatureDetails(const tSharedHandle& object);
