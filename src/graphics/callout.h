#pragma once

#include <span>

#include "core/ref.h"
#include "graphics/canvas.h"

/** Small framed texts beside what they explain. Long ones are broken into lines of 394 pixels. The
 *  clip rectangle stays on the box. False when there is no room, or no surface. */

/** Beside the rectangle, kept on the screen and off the rectangle. */
bool DrawTextCallout(const tRef<tCanvas>& canvas, const tString& text, const tRect& anchor,
                     int font = 12);
/** Above, below, right or left of the first of the anchors around which such a place on the screen
 *  covers none of the areas; when there is none, where it covers least. */
bool DrawTextCallout(const tRef<tCanvas>& canvas, const tString& text,
                     std::span<const tRect> anchors, std::span<const tRect> keptFree);
/** Centred under a point. */
bool DrawTextCalloutAt(const tRef<tCanvas>& canvas, const tString& text, int x, int y);
