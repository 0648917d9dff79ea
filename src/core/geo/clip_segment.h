#pragma once

#include <cstdint>

#include "core/geo/plane_point.h"

/**
 * Cuts a segment to the rectangle from (0, 0) to (width, height), both inside. False, with the ends
 * in no useful place, when it misses the rectangle or only runs along an edge of it.
 */
bool ClipSegment(tPlanePoint& start, tPlanePoint& end, int32_t width, int32_t height);
