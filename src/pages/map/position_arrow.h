#pragma once

#include "pages/map/map_frame.h"

/** The boat. `degrees` clockwise from the top of the screen; a few of them do not turn it. */
void DrawPositionArrow(tCanvas& canvas, tScreenPoint at, int degrees);
/** The same on a map, where it lies flat when that is tilted. */
void DrawPositionArrow(tCanvas& canvas, const tMapFrame& frame, tScreenPoint at, int degrees);

/** The "?" that blinks on a position which is no longer known. */
void DrawDoubt(tCanvas& canvas, tScreenPoint at);
