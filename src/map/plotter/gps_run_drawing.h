#pragma once

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"

/** Draws the GPS runs over a map on the screen, each in a colour of its own, with a gap where the
 *  receiver had no fix. `area` shows the part of the map's picture from `scroll` on. */
void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll);
