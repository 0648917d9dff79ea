#pragma once

#include <cstdint>

/** A point of a plane that is too wide for `tScreenPoint`. */
struct tPlanePoint {
  int32_t x = 0;
  int32_t y = 0;

  bool operator==(const tPlanePoint&) const = default;
};

/**
 * Cuts a segment to the rectangle from (0, 0) to (width, height), both inside. False, with the ends
 * in no useful place, when it misses the rectangle or only runs along an edge of it.
 */
bool ClipSegment(tPlanePoint& start, tPlanePoint& end, int32_t width, int32_t height);
