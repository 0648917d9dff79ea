#pragma once

#include "sonar/pages/chart_panel.h"

// Upright bars at the right edge of the room that is free. Each gives the last column left of it.

/** The depths that the zone alarm watches. */
int DrawZoneAlarmBar(tCanvas& canvas, const tRect& free, const tZoomWindow& window);

/** The depths that the zoom keys would show. */
int DrawZoomBar(tCanvas& canvas, const tRect& free, const tZoomWindow& window,
                const tSonarChartViewState& view);
