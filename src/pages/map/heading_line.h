#pragma once

#include <vector>

#include "core/unit_settings.h"
#include "pages/map/boat.h"
#include "pages/map/map_frame.h"
#include "userdata/settings/map_view.h"

/** "1:02:05", "0:59" */
tString FormatDuration(int seconds);

/** Round times in which the boat gets along a line; the first is the one that sets their spacing. */
std::vector<int> HeadingLineTimes(double nauticalMiles, double knots);

/** The line ahead of the boat, with marks of distance on its right and of time on its left. */
void DrawHeadingLine(tCanvas& canvas, const tMapFrame& frame, const tBoat& boat,
                     const tMapOptions& options, const tUnitSettings& units);
