#pragma once

#include "radar/picture/bearing_scale.h"
#include "radar/picture/radar_sight.h"

/** What shows the user what the arrows are moving. */
struct tRadarHandles {
  bool moveArrows = false;     // about the boat
  bool headingMarker = false;  // the alignment, on the heading line
  bool headingArrows = false;
};

/** The round picture on its ground: echoes, rings, scale, zones, lines and markers. */
void DrawRadarPlan(tCanvas& canvas, const tRect& box, const tRadarSight& radar,
                   tBearingScale& scale, const tRadarHandles& handles);
