#pragma once

#include "graphics/canvas.h"

/** How far the boat is off its leg: a row of dots and a needle `offset` pixels right of the middle
 *  one, or an arrow at the end that it has passed. `top` is the middle of the bar's upper edge.
 *  Without a fix it blinks. `isRimmed`: for a ground that is a picture. */
void DrawCrossTrackBar(tCanvas& canvas, tScreenPoint top, tSize size, int offset,
                       bool isRimmed = false);
