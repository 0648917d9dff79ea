#include "make_chart/writer/legacy_land.h"

#include "make_chart/shapes/areas.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

/** What stands in the water and is drawn as a line. */
constexpr std::string_view kPiers[] = {"SLCONS", "PONTON", "BRIDGE", "LNDARE",
                                       "CAUSWY", "DAMCON", "HULKES", "FLODOC"};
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

}  // namespace

tLegacyLand LandOf(const tMap& map, const tRaster& raster) {
  std::vector<tPaths> areas;
  tPaths piers;
  for (const tFeature& feature : map.features) {
    if (feature.shape == tShape::Point) continue;
    if (feature.kind == "LNDARE" && feature.shape == tShape::Area) {
      areas.push_back(raster.ToUnits(feature));
    } else if (std::ranges::count(kPiers, feature.kind)) {
      for (tPath& line : raster.ToUnits(feature)) piers.push_back(std::move(line));
    }
  }
  // A block that began on the far edge would belong to no square of the tile.
  const int last = raster.Size() - 1;
  const tPaths land = Inside(United(areas), {0, 0, last, last});

  tLegacyLand result{LinesOutside(piers, land), {}};
  result.coast.insert(result.coast.end(), land.begin(), land.end());
  for (int spacing = kPixelsBetweenSeeds; spacing < raster.Size(); spacing *= 2) {
    result.seeds.clear();
    SowInland(result.seeds, land, raster.Size(), 2 * spacing);
    SowAlongCoast(result.seeds, land, raster.TopLevel(), spacing);
    if (result.seeds.size() <= kMostSeeds) break;
  }
  return result;
}

}  // namespace chartmaker
