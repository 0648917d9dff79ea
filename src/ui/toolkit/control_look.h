#pragma once

#include "graphics/canvas.h"
#include "ui/toolkit/control.h"

/** How controls look, in one place: their grounds, edges and marks by state. */

/** The flags of a text that stands on what DrawRowGround filled. */
int TextFlagsOf(tFocus focus, bool enabled);
/** Fills the ground of the row, tab or line that is selected; leaves others alone. */
void DrawRowGround(tCanvas& canvas, const tRect& at, tFocus focus);
/** The box in which a value stands. */
void DrawWell(tCanvas& canvas, const tRect& at, tFocus focus, bool enabled);
/** The square of what can be ticked off. */
void DrawCheckMark(tCanvas& canvas, const tRect& box, bool checked, bool enabled = true);
/** A triangle about its middle: 0 up, 90 right, 180 down, 270 left. */
void DrawArrowHead(tCanvas& canvas, tScreenPoint at, int degrees, int size, int logicalColour);
/** Beside a list of `all` lines that shows `seen` of them from `first` on. */
void DrawScrollBar(tCanvas& canvas, const tRect& at, int first, int seen, int all);
