#pragma once

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"
#include "userdata/gps_runs.h"

/** Draws the GPS runs over a map on the screen, each in a colour of its own. `area` shows the part
 *  of the map's picture from `scroll` on. The point `marked`, which tGpsRunsStore::Find gave, tells
 *  when the boat was there, how fast, and on which course. */
void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll, int marked = tGpsRunsStore::kNone);
