#include "make_chart/writer/legacy_land.h"

#include "make_chart/shapes/areas.h"
#include "make_chart/shapes/dangers.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

constexpr size_t kMostSeeds = INT16_MAX;
/** A seed that is closer to the coast is not used. */
constexpr double kClearPixels = 4;
constexpr int kPixelsBetweenSeeds = 64;

/** What looks like a field of its own at some level, behind a neck that has closed, is a ring of
 *  its own when the land is narrowed by that level's pixels. So each such ring is sown. */
void SowAlongCoast(tPath& seeds, tPaths land, int topLevel, int spacing) {
  double narrowed = 0;
  for (int level = 0; level <= topLevel; ++level) {
    const double inland = kClearPixels * (1 << level);
    land = Widened(mapmaker::Simplified(land, inland / 8, 0), narrowed - inland);
    narrowed = inland;
    for (const tPath& ring : land) {
      seeds.push_back(ring[0]);
      for (const tPoint point : ring) {
        if (mapmaker::Distance(point, seeds.back()) >= spacing << level) seeds.push_back(point);
      }
    }
  }
}

void SowInland(tPath& seeds, const tPaths& land, int size, int spacing) {
  for (int y = spacing / 2; y < size; y += spacing) {
    const std::vector<int> crossings = Crossings(land, y);
    for (size_t i = 1; i < crossings.size(); i += 2) {
      for (int x = crossings[i - 1] + spacing / 2; x < crossings[i] - spacing / 4; x += spacing) {
        seeds.push_back({x, y});
      }
    }
  }
}

double Length(const tPath& line) {
  double length = 0;
  for (size_t i = 1; i < line.size(); ++i) length += mapmaker::Distance(line[i - 1], line[i]);
  return length;
}

tPoint Halfway(const tPath& line) {
  double left = Length(line) / 2;
  for (size_t i = 1; i < line.size(); ++i) {
    const double step = mapmaker::Distance(line[i - 1], line[i]);
    if (step > 0 && left <= step) return mapmaker::Between(line[i - 1], line[i], left / step);
    left -= step;
  }
  return line.back();
}

/** The coast is drawn without a break, so a dashed line is many short ones. */
tPaths Dashed(const tPaths& lines) {
  constexpr double kDash = 24, kGap = 16;
  tPaths dashes;
  for (const tPath& line : lines) {
    double left = 0;
    bool isDash = false;
    for (size_t i = 1; i < line.size(); ++i) {
      const double length = mapmaker::Distance(line[i - 1], line[i]);
      for (double at = 0; at < length;) {
        if (left <= 0) {
          isDash = !isDash;
          left = isDash ? kDash : kGap;
          if (isDash) dashes.push_back({mapmaker::Between(line[i - 1], line[i], at / length)});
        }
        const double step = std::min(left, length - at);
        at += step;
        left -= step;
        if (isDash) dashes.back().push_back(mapmaker::Between(line[i - 1], line[i], at / length));
      }
    }
  }
  return dashes;
}

/** Slanting lines over what nobody surveyed: the format has no such areas, and they must not pass for
 *  open water. */
tPaths Hatched(tPaths area, int size) {
  const int spacing = std::clamp(std::min(size / 128, BoxOf(area).Width() / 6), 16, 128);
  for (tPath& ring : area) {
    for (tPoint& point : ring) point.y -= point.x;
  }
  tPaths lines;
  for (int row = -size; row < size; row += spacing) {
    const std::vector<int> ends = Crossings(area, row);
    for (size_t i = 1; i < ends.size(); i += 2) {
      lines.push_back({{ends[i - 1], row + ends[i - 1]}, {ends[i], row + ends[i]}});
    }
  }
  return lines;
}

}  // namespace

tLegacyLand LandOf(const tMap& map, const tRaster& raster) {
  std::vector<tPaths> areas;
  tPaths solid, dashed;
  for (const tFeature& feature : map.features) {
    if (feature.shape == tShape::Point) continue;
    if (feature.kind == "LNDARE" && feature.shape == tShape::Area) {
      areas.push_back(raster.ToUnits(feature));
    } else if (feature.kind == "UNSARE") {
      const tPaths area = raster.ToUnits(feature);
      for (const tPaths& lines : {area, Hatched(area, raster.Size())})
        dashed.insert(dashed.end(), lines.begin(), lines.end());
    } else if (const tDanger* danger = DangerOf(feature)) {
      tPaths& lines = danger->edge == tDanger::Dashed ? dashed : solid;
      for (tPath& line : raster.ToUnits(feature)) lines.push_back(std::move(line));
    }
  }
  // A block that began on the far edge would belong to no square of the tile.
  const int last = raster.Size() - 1;
  const tPaths land = Inside(United(areas), {0, 0, last, last});

  tLegacyLand result{land, LinesOutside(solid, land), {}};
  for (const tPaths& more : {Dashed(LinesOutside(dashed, land)), land})
    result.coast.insert(result.coast.end(), more.begin(), more.end());
  for (int spacing = kPixelsBetweenSeeds; spacing < raster.Size(); spacing *= 2) {
    result.seeds.clear();
    SowInland(result.seeds, land, raster.Size(), 2 * spacing);
    SowAlongCoast(result.seeds, land, raster.TopLevel(), spacing);
    if (result.seeds.size() <= kMostSeeds) break;
  }
  return result;
}

std::optional<tPoint> tLegacyLand::PlaceInWater(const tFeature& feature,
                                                const tRaster& raster) const {
  const tPaths shape = raster.ToUnits(feature);
  if (feature.shape == tShape::Point || shape.empty()) {
    const tPoint at = raster.ToUnits(feature.Place());
    return Covers(area, at) ? std::nullopt : std::optional(at);
  }
  const bool isArea = feature.shape == tShape::Area;
  const tPaths afloat = isArea ? Without(shape, area) : LinesOutside(shape, area);
  if (afloat.empty()) return {};
  return isArea ? Heart(afloat).first : Halfway(*std::ranges::max_element(afloat, {}, Length));
}

}  // namespace chartmaker
