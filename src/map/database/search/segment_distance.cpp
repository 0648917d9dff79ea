#include "map/database/search/segment_distance.h"

#include <algorithm>
#include <cstdlib>

namespace {

/** For a segment that runs more along x than along y, or has no length. */
tProbeDistance FromLevel(tPlanePoint from, tPlanePoint to, tPlanePoint probe, int width,
                         int alongSide, int acrossSide) {
  const auto beyondEdge = [&](std::int64_t d) {
    return std::max<std::int64_t>(std::abs(d) - width / 2, 0);
  };
  const std::int64_t fromStart = std::int64_t{probe.x} - from.x,
                     fromEnd = std::int64_t{probe.x} - to.x;
  const bool isStartNearer = std::abs(fromStart) < std::abs(fromEnd);
  if (from.x != to.x && fromStart * fromEnd <= 0) {
    const std::int64_t rise = (std::int64_t{to.y} - from.y) * fromStart / (fromStart - fromEnd);
    const std::int64_t below = probe.y - rise - from.y;
    return {beyondEdge(below) * beyondEdge(below),
            (below > 0 ? acrossSide : 0) | (isStartNearer ? alongSide : 0)};
  }
  const tPlanePoint end = std::abs(fromStart) <= std::abs(fromEnd) ? from : to;
  const std::int64_t x = beyondEdge(std::int64_t{probe.x} - end.x);
  const std::int64_t y = beyondEdge(std::int64_t{probe.y} - end.y);
  return {x * x + y * y, (probe.y > end.y ? acrossSide : 0) | (probe.x > end.x ? alongSide : 0)};
}

tPlanePoint Mirrored(tPlanePoint p) { return {p.y, p.x}; }

}  // namespace

tProbeDistance SegmentDistance(tPlanePoint from, tPlanePoint to, tPlanePoint probe, int width) {
  using enum tProbeDistance::tSide;
  if (std::abs(std::int64_t{to.y} - from.y) < std::abs(std::int64_t{to.x} - from.x)) {
    return FromLevel(from, to, probe, width, kLeft, kAbove);
  }
  return FromLevel(Mirrored(from), Mirrored(to), Mirrored(probe), width, kAbove, kLeft);
}
