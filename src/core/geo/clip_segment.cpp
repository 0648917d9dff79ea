#include "core/geo/clip_segment.h"

#include "core/geo/rounding.h"

namespace {

using tAxis = int32_t tPlanePoint::*;

bool Misses(const tPlanePoint& start, const tPlanePoint& end, tAxis axis, int32_t size) {
  return (start.*axis <= 0 && end.*axis <= 0) || (start.*axis >= size && end.*axis >= size);
}

/** Slides one end along the segment until it lies on the edge. */
void MoveToEdge(tPlanePoint& moved, const tPlanePoint& fixed, tAxis axis, tAxis other,
                int32_t edge) {
  const double length = static_cast<double>(fixed.*axis) - moved.*axis;
  const double kept = static_cast<double>(fixed.*axis) - edge;
  const double rise = static_cast<double>(fixed.*other) - moved.*other;
  // Divided last: a crossing at a whole number must not come out a hair below it.
  moved.*other = TruncateToInt32(fixed.*other - rise * kept / length);
  moved.*axis = edge;
}

bool ClipAxis(tPlanePoint& start, tPlanePoint& end, tAxis axis, int32_t size, tAxis other,
              int32_t otherSize) {
  const auto clip = [&](tPlanePoint& moved, const tPlanePoint& fixed, int32_t edge) {
    const bool outside = edge == 0 ? moved.*axis < 0 : moved.*axis > edge;
    if (!outside) return true;
    MoveToEdge(moved, fixed, axis, other, edge);
    return !Misses(start, end, other, otherSize);
  };
  return clip(start, end, 0) && clip(end, start, 0) && clip(start, end, size) &&
         clip(end, start, size);
}

}  // namespace

bool ClipSegment(tPlanePoint& start, tPlanePoint& end, int32_t width, int32_t height) {
  constexpr tAxis kX = &tPlanePoint::x, kY = &tPlanePoint::y;
  if (Misses(start, end, kX, width) || Misses(start, end, kY, height)) return false;
  return ClipAxis(start, end, kX, width, kY, height) && ClipAxis(start, end, kY, height, kX, width);
}
