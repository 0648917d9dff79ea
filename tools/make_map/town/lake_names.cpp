#include "make_map/town/lake_names.h"

#include <set>

#include "make_map/shapes/cutting.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

/** The place that is farthest from all shores, of those in the middle between two that face each other
 *  across the lake. */
tPoint WidestPlace(const tPaths& lake, const tBox& reach) {
  constexpr int kTried = 24;
  tPoint widest = MiddleOf(reach.Ring());
  double most = 0;
  for (int i = 0; i < kTried; ++i) {
    const int32_t y = reach.y0 + static_cast<int32_t>((i + 0.5) / kTried * reach.Height());
    const std::vector<double> shores = CrossingsAt(lake, y);
    for (size_t west = 0; west + 1 < shores.size(); west += 2) {
      double distance = (shores[west + 1] - shores[west]) / 2;
      const tPoint middle{static_cast<int32_t>(shores[west] + distance), y};
      for (const tPath& ring : lake) {
        if (distance > most) distance = std::min(distance, Nearest(ring, middle).distance);
      }
      if (distance > most) most = distance, widest = middle;
    }
  }
  return widest;
}

}  // namespace

void PlaceLakeNames(tTown& town) {
  std::set<std::string_view> rivers;
  for (const tWay& way : town.ways) {
    if (way.kind->layer == kLayerStreams) rivers.insert(way.name);
  }
  for (const tTownArea& area : town.areas) {
    if (area.kind->layer != kLayerLakes || area.name.empty() || rivers.contains(area.name))
      continue;
    const tPaths lake = Clipped(area.rings, tFigure::Rings, town.box);
    tBox reach;
    for (const tPath& ring : lake) reach.Add(ring);
    if (reach.IsEmpty()) continue;
    const tPoint at = WidestPlace(lake, reach);
    town.points.push_back({.kind = KindOf(PointKinds(), "lake"),
                           .name = area.name,
                           .at = at,
                           .place = *town.PlaceAt(at),
                           .roomMetres = double(std::max(reach.Width(), reach.Height()))});
  }
}

}  // namespace mapmaker
