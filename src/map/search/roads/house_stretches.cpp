#include "map/search/roads/house_stretches.h"

#include <algorithm>
#include <cmath>

#include "core/geo/rounding.h"
#include "core/geo/segment.h"

namespace {

constexpr double kHouseMetres = 20, kKerbMetres = 2;

/** So far along a segment, and so many metres on the ground to the left of it. */
tMercatorPoint Beside(const tHouseStretch::tSegment& segment, double along, double leftMetres) {
  const double north = DifferenceY(segment.from.y, segment.to.y) / segment.length;
  const double east = DifferenceX(segment.from.x, segment.to.x) / segment.length;
  const double left = leftMetres / std::max(std::cos(tLatLon(segment.from).lat), 0.01);
  return {RoundToInt32(segment.from.y + along * north + left * east),
          tMercatorPoint::Wrapped(RoundToInt32(segment.from.x + along * east - left * north))};
}

}  // namespace

tHouseStretch::tSpot tHouseStretch::SpotOf(std::int64_t number, bool isLeft) const {
  const tAddressRange::tSide& side = Side(isLeft);
  double length = 0;
  for (const tSegment& segment : segments) length += segment.length;
  const double share = side.step == 0 ? 0.5 : double(number - side.start) / double(side.step);
  double along = std::clamp(share, 0.0, 1.0) * length;
  auto segment = segments.begin();
  for (; along > segment->length && segment + 1 != segments.end(); ++segment) {
    along -= segment->length;
  }
  const double way = isLeft ? 1 : -1;
  return {Beside(*segment, along, way * kHouseMetres), Beside(*segment, along, way * kKerbMetres)};
}

std::vector<tHouseStretch> HouseStretchesOf(const tAT5VertexBlock& road) {
  constexpr int kLastKind = 8;
  std::vector<tHouseStretch> stretches;
  tAddressRange range;
  auto next = road.addresses.begin();
  int end = 0;  // the vertex at which the last stretch ends
  bool isSound = true;
  road.ForEachSegment([&](int vertex, const tMercatorPoint& from, const tMercatorPoint& to) {
    while (isSound && next != road.addresses.end() && next->vertex <= end && end < vertex) {
      isSound = next->kind >= 1 && next->kind <= kLastKind && next->runLength > 0;
      if (!isSound) return;
      range.Step(*next);
      stretches.push_back({range, {}});
      end = next->vertex + next->runLength;
      ++next;
    }
    const double length = MapDistance(from, to);
    if (isSound && vertex <= end && length > 0) {
      stretches.back().segments.push_back({from, to, length});
    }
  });
  std::erase_if(stretches, [](const tHouseStretch& stretch) { return stretch.segments.empty(); });
  return stretches;
}
