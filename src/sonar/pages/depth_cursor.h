#pragma once

#include "sonar/pages/chart_panel.h"
#include "userdata/store_result.h"

/** The cross on a chart, with its depth in a tag at the right edge of the panel. */
void DrawDepthCursor(tCanvas& canvas, const tRect& panel, tScreenPoint at, double depth);

/** Where the boat was at a column, so many before the newest, and how deep it was there: in a box at
 *  the foot of the page, beginning at `x` when there is room. */
void DrawColumnInfo(tCanvas& canvas, const tRect& page, int x, tFrequency frequency, int column,
                    const tDepthScale& scale);

/** Sets a waypoint there, at a depth of the scale or else on the bottom, and marks it on the chart.
 *  Nothing when the boat did not know where it was. */
std::optional<tStoreResult> MarkWaypointAtColumn(tFrequency frequency, int column,
                                                 const tDepthScale& scale,
                                                 std::optional<double> depth);
