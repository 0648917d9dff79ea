#pragma once

#include <climits>
#include <cstdint>
#include <span>

#include "core/byte_array.h"
#include "userdata/trail_points.h"

/** Trails in little room: about a byte for each point of a recorded trail. */

struct tPackedTrail {
  tByteArray bytes;
  int points = 0;  // how many are in it
};
/** Packs the points from `first` on: at most `maxPoints`, and as many as fit into `maxBytes`. */
tPackedTrail PackTrail(const tTrailPoints& track, int first = 0, int maxPoints = INT_MAX,
                       int maxBytes = INT_MAX);

/** Appends the points to a track that then has at most `maxPoints`. False, with nothing appended,
 *  when the bytes are damaged. */
bool UnpackTrail(std::span<const std::uint8_t> bytes, tTrailPoints& track, int maxPoints);
