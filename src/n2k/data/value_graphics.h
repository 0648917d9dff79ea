#pragma once

#include "graphics/canvas.h"

/** Readings that are drawn, not written. The canvas keeps its colours and its font. */

/** An arrowhead that stays inside a square of that size; 0 degrees point up, 90 to the right. */
void DrawSteerArrow(tCanvas& canvas, int degrees, tScreenPoint centre, int size);

/** A battery lying on its side: empty at 2.1 V, full at 2.9 V. */
void DrawLevelBar(tCanvas& canvas, int centivolts, const tRect& place);
