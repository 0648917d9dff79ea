#pragma once

#include <cstdint>

#include "core/geo/plane_point.h"

struct tProbeDistance {
  enum tSide { kLeft = 1, kAbove = 2 };

  /** Pixels from the edge of the line. */
  std::int64_t squared = 0;
  /** Where the segment lies from the probe. */
  int sides = 0;
};

/** Measured along an axis where the probe lies beside the segment, and else to its nearer end. */
tProbeDistance SegmentDistance(tPlanePoint from, tPlanePoint to, tPlanePoint probe, int width);
