#include "map/chart_engine/query/picker.h"

#include <algorithm>
#include <cmath>

#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/features/outline.h"

namespace chart {
namespace {

double Distance(tPoint a, tPoint b) { return std::hypot(a.x - b.x, a.y - b.y); }

tPoint NearestOnSegment(tPoint at, tPoint a, tPoint b) {
  const double dx = b.x - a.x, dy = b.y - a.y;
  const double part =
      std::clamp(((at.x - a.x) * dx + (at.y - a.y) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
  return {static_cast<int32_t>(std::lround(a.x + part * dx)),
          static_cast<int32_t>(std::lround(a.y + part * dy))};
}

std::optional<tPoint> NearestOnLine(const tOutline& line, tPoint at, bool cornersOnly) {
  std::optional<tPoint> nearest;
  double least = INFINITY;
  for (const tOutline::tEdge& edge : line.Edges()) {
    const auto points = line.Points(edge);
    for (size_t i = 0; i < points.size(); ++i) {
      const tPoint p =
          cornersOnly || i == 0 ? points[i] : NearestOnSegment(at, points[i - 1], points[i]);
      if (const double distance = Distance(p, at); distance < least) {
        least = distance;
        nearest = p;
      }
    }
  }
  return nearest;
}

/** By the rule by which it is filled, so that the cursor agrees with the picture. */
bool Holds(const tOutline& area, tPoint at) {
  bool inside = false;
  for (const tOutline::tEdge& edge : area.Edges()) {
    const auto points = area.Points(edge);
    for (size_t i = 1; i < points.size(); ++i) {
      const tPoint a = points[i - 1], b = points[i];
      if ((a.y <= at.y) != (b.y <= at.y))
        inside ^= at.x + 0.5 > a.x + double(at.y - a.y) * (b.x - a.x) / (b.y - a.y);
    }
  }
  return inside;
}

tPoint NearestInBox(const tLens& lens, const tBox& units, tPoint at) {
  const tPoint corners[] = {lens.FromUnits(units.low), lens.FromUnits(units.high),
                            lens.FromUnits({units.low.x, units.high.y}),
                            lens.FromUnits({units.high.x, units.low.y})};
  const tBox box = BoxAround(corners);
  return {std::clamp(at.x, box.low.x, box.high.x), std::clamp(at.y, box.low.y, box.high.y)};
}

bool Admits(const tPickFilter& filter, const tFeature& feature, tShape shape,
            tAttributes& attributes) {
  return filter.objectClass.value_or(feature.objectClass) == feature.objectClass &&
         (!filter.uniqueId || attributes.Number(tAttribute::UniqueId) == *filter.uniqueId) &&
         (shape != tShape::Point || (feature.depth ? filter.soundings : filter.otherPoints));
}

}  // namespace

tPicker::tPicker(tChartBytes& bytes, const tLens& lens, tPace& pace)
    : bytes(bytes), lens(lens), pace(pace), layers(ReadLayers(bytes, lens, pace)) {}

std::vector<tPick> tPicker::Pick(tShape shape, tPoint metres, const tPickFilter& filter) {
  const tPoint at = lens.FromMetres(metres);
  tAttributes attributes(bytes);
  tOutline outline(bytes, lens, pace);
  std::vector<tPick> picks;
  for (const tLayer& layer : layers) {
    if (layer.Shape() != shape || filter.layer.value_or(layer.category) != layer.category ||
        (lens.View().hiddenLayers[layer.category] && !filter.hiddenLayersToo))
      continue;
    tFeatureWalk walk(bytes, layer, lens, 0, pace);
    while (const tFeature* feature = walk.Next()) {
      attributes.Use(layer, *feature);
      if (!Admits(filter, *feature, shape, attributes)) continue;
      if (shape == tShape::Point) {
        if (const auto miles = RhumbDistance(feature->place, metres))
          picks.push_back({&layer, *feature, *miles, lens.FromMetres(feature->place)});
      } else if (shape == tShape::Line) {
        if (!outline.Read(*feature)) continue;
        if (const auto nearest = NearestOnLine(outline, at, filter.rough))
          picks.push_back({&layer, *feature, Distance(*nearest, at), *nearest});
      } else if (filter.rough) {
        const tPoint nearest = NearestInBox(lens, feature->box, at);
        const auto miles = nearest == at ? 0 : RhumbDistance(lens.ToMetres(nearest), metres);
        if (miles) return {{&layer, *feature, *miles, nearest}};
      } else if (outline.Read(*feature) && Holds(outline, at)) {
        picks.push_back({&layer, *feature, 0, at});
      }
    }
  }
  std::ranges::stable_sort(picks, {}, &tPick::distance);
  return picks;
}

}  // namespace chart
