#pragma once

#include "map/chart/chart_window.h"
#include "map/chart/open_chart.h"
#include "map/database/chart_questions.h"
#include "map/database/cursor_query.h"

struct tMapDrawJob;

/** The ports and the tide and current stations of a chart. */
void DrawChartObjects(const tOpenChart& chart, const tChartWindow& window, tMapDrawJob& job);

/** The one whose symbol is nearest to the cursor, if that is within the squared distance. */
tRef<tChartObjectInfo> ChartObjectNear(const tOpenChart& chart, const tChartWindow& window,
                                       const tViewTransform& view, tScreenPoint cursor, int within);

/** Nothing for any other object, and when its chart is gone. */
std::optional<tChartDetails> PortServices(const tOpenChart& chart, const tSharedHandle& port);

int DistanceSquared(tScreenPoint a, tScreenPoint b);
