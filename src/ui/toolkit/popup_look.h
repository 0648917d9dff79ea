#pragma once

#include "graphics/canvas.h"
#include "ui/toolkit/control.h"

/** How dialogs, menus and boxes are told from the page and from each other. */

/** Frame and ground, through which the page shines without its texts and lines. */
void DrawPopupGround(tCanvas& canvas, const tRect& place);
/** The flags of a text on that ground, or on what DrawRowGround filled there. Where the user sees the page
 *  sharply, the letters keep the ground's colour around them. */
int TextFlagsOnPopup(tFocus focus = tFocus::None, bool enabled = true);
/** Falls to the right and below, outside the place and whatever the clip rectangle. */
void DrawPopupShadow(tCanvas& canvas, const tRect& place);
/** The shadow, and a strong frame for the popup that has the keys. */
void DrawPopupEdge(tCanvas& canvas, const tRect& place, bool inFront);
/** Darkens a popup over which another one lies. */
void DrawVeil(tCanvas& canvas, const tRect& place);
