#include "make_chart/shapes/raster.h"

#include <cmath>
#include <stdexcept>

#include "make_chart/shapes/areas.h"
#include "make_map/shapes/cutting.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

constexpr int kMostLevels = 6;
/** The largest that a unit may be, on the paper of the source; in metres. */
constexpr double kUnitOnPaper = 1.0 / 6000;
/** How many times as large it may be from west to east. */
constexpr double kWidestUnit = 1.5;
constexpr double kScreenPixelMetres = 0.0003;

/** What a sailor must see before he is close. */
bool IsNeededEarly(chart::tGroup group) {
  using enum chart::tGroup;
  return group == Aids || group == Wrecks || group == Rocks || group == Obstructions;
}

}  // namespace

tRaster::tRaster(const tMap& map) : bounds(map.bounds) {
  if (bounds.IsEmpty() || bounds.Width() == 0 || bounds.Height() == 0) {
    throw std::runtime_error("a map has no extent");
  }
  // Both axes have as many units, so those of a long strip from west to east are long too.
  const double length = std::max(1.0, bounds.Width() / (kWidestUnit * bounds.Height()));
  while (topLevel < kMostLevels && length * GroundMetresPerPixel(0) > map.scale * kUnitOnPaper) {
    size *= 2;
    ++topLevel;
  }
}

double tRaster::GroundMetresPerPixel(int level) const {
  return MetresPerPixel(level) / mapmaker::StretchAt({0, bounds.y0 + bounds.Height() / 2});
}

int tRaster::HighestLevel(const tFeature& feature) const {
  double smallest = feature.attributes.Number("SCAMIN").value_or(INFINITY);
  if (IsNeededEarly(feature.Group())) smallest *= 2;
  int level = topLevel;
  while (level > 0 && GroundMetresPerPixel(level) / kScreenPixelMetres > smallest) --level;
  return level;
}

int tRaster::SymbolLevel(const tFeature& feature) const {
  constexpr int kSymbolPixels = 14;
  using enum chart::tGroup;
  const chart::tGroup group = feature.Group();
  if (feature.shape == tShape::Point) return 0;
  if (feature.shape == tShape::Line || (group != Wrecks && group != Obstructions))
    return topLevel + 1;
  const tBox box = BoxOf(feature.paths);
  int level = 0;
  while (level <= topLevel &&
         std::max(box.Width(), box.Height()) >= kSymbolPixels * MetresPerPixel(level))
    ++level;
  return level;
}

tPoint tRaster::ToUnits(tPoint metres) const {
  const auto units = [&](double along, double side) {
    return static_cast<int32_t>(std::lround(along * size / side));
  };
  return {units(metres.x - bounds.x0, bounds.Width()),
          units(metres.y - bounds.y0, bounds.Height())};
}

tPaths tRaster::ToUnits(const tFeature& feature) const {
  const bool isArea = feature.shape == tShape::Area;
  tPaths paths;
  for (const tPath& metres : feature.paths) {
    tPath path;
    for (tPoint p : metres) path.push_back(ToUnits(p));
    path.erase(std::unique(path.begin(), path.end()), path.end());
    if (path.size() >= (isArea ? 4 : 2)) paths.push_back(std::move(path));
  }
  const tBox box = BoxOf(paths), all{0, 0, size, size};
  if (paths.empty() || (all.Contains({box.x0, box.y0}) && all.Contains({box.x1, box.y1}))) {
    return paths;
  }
  return isArea ? Inside(paths, all) : Clipped(paths, mapmaker::tFigure::Lines, all);
}

}  // namespace chartmaker
