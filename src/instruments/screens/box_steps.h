#pragma once

#include "instruments/overlays/overlay.h"

/** What an arrow key does to a box on its page; one of dx and dy is 0. Both are false, with the box
 *  as it was, when the step does not fit. */

/** A figure stays inside the area, a gauge with its middle. */
bool MoveBox(tOverlay& box, int dx, int dy, const tRect& area);

/** Right and down make a gauge larger. A dial stays square. */
bool ResizeBox(tOverlay& box, int dx, int dy, const tRect& area);
