#pragma once

#include "core/text/string.h"
#include "graphics/canvas.h"

enum class tCalloutSide { Left, ByScreenHalf, Right };

/** A text in a box above a point and to one side of it, with a pointer to the point. Stays on the
 *  screen. Colours are palette indexes; the canvas keeps its own. */
void DrawCallout(tCanvas& canvas, tScreenPoint anchor, const tString& text, int font,
                 int textColour, int boxColour, tCalloutSide side = tCalloutSide::ByScreenHalf);
