#include "make_chart/source/seabed.h"

#include <cmath>
#include <random>
#include <stdexcept>

#include "make_chart/shapes/areas.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

/** Beyond the last contour the bottom falls towards this many times its depth. */
constexpr double kDeepest = 1.6;
constexpr double kLastSlopeMetres = 2500;

double DistanceTo(const tPaths& rings, tPoint place) {
  double least = INFINITY;
  for (const tPath& ring : rings) least = std::min(least, mapmaker::Nearest(ring, place).distance);
  return least;
}

}  // namespace

void tSeabed::AddContour(double depth, double shelf, const tPaths& rings) {
  if (!contours.empty() && depth <= contours.back().depth) {
    throw std::runtime_error("contours go from shallow to deep");
  }
  const tPaths& inner = contours.empty() ? shores : contours.back().rings;
  tPaths shallower = Widened(inner, shelf);
  for (const tPath& ring : rings) shallower = United(shallower, {ring});
  // Where two outlines meet, the sea would have rounded the corner.
  contours.push_back({depth, Widened(Widened(shallower, 2 * shelf), -2 * shelf)});
}

std::vector<tFeature> tSeabed::Features(const tBox& bounds) const {
  std::vector<tFeature> features;
  tContour inner{kShoreDepth, shores};
  const auto addBandUpTo = [&](const tContour& outer) {
    const tAttributes range{{"DRVAL1", std::to_string(inner.depth)},
                            {"DRVAL2", std::to_string(outer.depth)}};
    for (tPaths& area : Areas(Without(outer.rings, inner.rings))) {
      features.push_back({"DEPARE", tShape::Area, std::move(area), range});
    }
    inner = outer;
  };
  for (const tContour& contour : contours) {
    addBandUpTo(contour);
    for (const tPath& ring : contour.rings) {
      features.push_back(
          {"DEPCNT", tShape::Line, {ring}, {{"VALDCO", std::to_string(contour.depth)}}});
    }
  }
  addBandUpTo({inner.depth * kDeepest, {bounds.Ring()}});
  return features;
}

std::optional<double> tSeabed::DepthAt(tPoint place, double clearOfShore) const {
  double depth = kShoreDepth, distance = DistanceTo(shores, place);
  if (distance < clearOfShore || Covers(shores, place)) return {};
  for (const tContour& contour : contours) {
    const double ahead = DistanceTo(contour.rings, place);
    if (Covers(contour.rings, place)) {
      return std::lerp(depth, contour.depth, distance / (distance + ahead + 1));
    }
    depth = contour.depth;
    distance = ahead;
  }
  return depth * std::lerp(1, kDeepest, distance / (distance + kLastSlopeMetres));
}

std::vector<tSounding> tSeabed::Soundings(const tBox& bounds, int spacing) const {
  std::minstd_rand random;  // the same on every machine
  const auto stray = [&] { return static_cast<int>(random() % (spacing * 2 / 3)); };
  std::vector<tSounding> soundings;
  for (int y = bounds.y0 + spacing / 4; y + spacing < bounds.y1; y += spacing) {
    for (int x = bounds.x0 + spacing / 4; x + spacing < bounds.x1; x += spacing) {
      const tPoint place{x + stray(), y + stray()};
      if (const auto depth = DepthAt(place, spacing / 6.0)) {
        soundings.push_back({place, std::floor(*depth * 10) / 10});
      }
    }
  }
  return soundings;
}

}  // namespace chartmaker
