#pragma once

#include "core/ref.h"
#include "graphics/canvas.h"

/** Small framed texts beside what they explain. Long ones are broken into lines of 394 pixels. The
 *  clip rectangle stays on the box. False when there is no room, or no surface. */

/** Beside the rectangle, kept on the screen and off the rectangle. */
bool DrawTextCallout(const tRef<tCanvas>& canvas, const tString& text, const tRect& anchor,
                     int font = 12);
/** Centred under a point. */
bool DrawTextCalloutAt(const tRef<tCanvas>& canvas, const tString& text, int x, int y);
