#pragma once

#include <vector>

#include "radar/picture/radar_sight.h"

class tCanvas;

/** Wherever a picture or a control needs a scanner that is not there. */
constexpr const char* kNoRadarText = RadarStateText(tRadarState::Lost);

/** Nautical miles without their unit: "3/8" for thirty-seconds of one, else "1.5". */
tString FormatRange(float nauticalMiles);

/** Of the texts that reach the bearing scale where the box is small. */
std::vector<tRect> RadarTextPlaces(const tRect& box, const tRadarSight& radar);

/** The texts in the corners of the picture's box, and in its middle why there are no echoes. They are
 *  the same in all languages. */
void DrawRadarReadouts(tCanvas& canvas, const tRect& box, const tRadarSight& radar);
