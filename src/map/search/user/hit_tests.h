#pragma once

#include "map/plotter/cursor_search.h"
#include "map/search/search_slot.h"

/** The user's own things under a map's cursor, as far as its window shows them. Of two that are as
 *  near, the later wins. A search that is aborted ends with the best that it has. */

tCursorHit FindWaypointAtCursor(const tCursorPlace& place, const tAbortFlag& abort);
tCursorHit FindIconAtCursor(const tCursorPlace& place, const tAbortFlag& abort);
tCursorHit FindTrailAtCursor(const tCursorPlace& place, const tAbortFlag& abort);
tCursorHit FindRadarTargetAtCursor(const tCursorPlace& place, const tAbortFlag& abort);
