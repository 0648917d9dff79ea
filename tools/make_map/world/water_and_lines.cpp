#include <cmath>
#include <span>

#include "graphics/colours.h"
#include "graphics/map_colours.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/tiling.h"
#include "make_map/world/shape_file.h"
#include "make_map/world/world.h"

namespace mapmaker {
namespace {

/** Higher ones would be drawn off scale. */
constexpr int kSectionHeight = kWorld.y1 / 10;
/** From here on the coast is plainly a polygon, and the page says "Over Zoomed". */
constexpr double kFinestUsefulScale = 30;

struct tLevel {
  const char* source;
  tScales scales;
  int metresPerUnit;  // divides the blocks' width and height
  tPoint blocksInSection;
  double toleranceMetres;
};
constexpr tLevel kLevels[] = {
    {"110m", {kWidestScale, 24000}, 1173, {5, 1}, 0},
    {"50m", {24000, 4000}, 391, {5, 1}, 2500},
    {"10m", {4000, 900}, 115, {15, 4}, 700},
    {"10m", {900, 0}, 23, {25, 10}, 0},
};

/** Lines of a theme up to a rank of Natural Earth, where 0 is the greatest. */
struct tRankBand {
  int lastRank;
  double largest;
};
constexpr tRankBand kRiverBands[] = {{3, kWidestScale}, {5, 8000}, {7, 4000}, {12, 2000}};
constexpr tRankBand kProvinceBands[] = {{2, 8000}, {5, 2000}, {8, 800}};
/** Closer in they would lie kilometres beside what a town's map shows. */
constexpr double kSmallestLineScale = 20;

bool IsOnDateLine(tDegrees point) { return std::abs(point.longitude) > 179.999; }

class tLevelMaker {
 public:
  tLevelMaker(tMap& map, const tLevel& level)
      : map(map),
        level(level),
        tiling(kWorld,
               {kSectionWidth / level.blocksInSection.x, kSectionHeight / level.blocksInSection.y},
               level.metresPerUnit) {}

  /** The land is what the renderer paints under a section; the water is all that is not land. */
  void AddWater() {
    tPaths rings{
        tBox{-kMercatorPeriod, -4 * kMercatorPeriod, kMercatorPeriod, 4 * kMercatorPeriod}.Ring()};
    for (const tShape& land : NaturalEarth(level.source, "land")) {
      for (tPath& ring : Paths(land, 3 * level.toleranceMetres)) rings.push_back(std::move(ring));
    }
    tDefinition water = Definition(tType::Area, "", "", kLayerWorldWater, kWidestScale);
    water.smallest = 0;
    water.areaBands = {{{.fill = kMapWater, .outline = tLineStyle{kMapCoast}}}};
    tiling.AddArea(map.Define(water), {.rings = std::move(rings)});
  }

  void AddRivers() {
    const auto shapes =
        NaturalEarth(level.source, "rivers_lake_centerlines", {"scalerank", "featurecla", "name"});
    ForRanks(kRiverBands, shapes, [&](const tRankBand& band, const auto& rivers) {
      tDefinition kind =
          Definition(tType::Road, "Water", "Rivers", kLayerWorldRivers, band.largest);
      kind.searchFlags = kSearchable;
      kind.fields = kRoadName | kRoadVertices;
      const double wideFrom = std::min(band.largest / 8, 1200.0);
      kind.roadBands = {{{kMapRiver}, wideFrom}, {{kMapRiver, 2}}};
      const int definition = map.Define(kind);
      for (const tShape* river : rivers) {
        if (river->values[1] != "River") continue;
        for (tPath& path : Paths(*river)) tiling.AddRoad(definition, {river->values[2], path});
      }
    });
  }

  void AddBorders() {
    tPaths lines;
    for (const tShape& border :
         NaturalEarth(level.source, "admin_0_boundary_lines_land", {"featurecla"})) {
      if (border.values[0] == "ForgetMagics") continue;  // the package has withdrawn it
      for (tPath& path : Paths(border)) lines.push_back(std::move(path));
    }
    tDefinition kind = Definition(tType::Area, "Borders", "Countries", kLayerBorders, kWidestScale);
    constexpr double kWideFrom = 1200;
    kind.areaBands = {{{.outline = tLineStyle{kMapBorder}}, kWideFrom},
                      {{.outline = tLineStyle{kMapBorder, 2}}}};
    tiling.AddLines(map.Define(kind), std::move(lines));
  }

  void AddProvinces() {
    if (level.scales.smallest >= kProvinceBands[0].largest) return;
    auto shapes =
        NaturalEarth("10m", "admin_1_states_provinces_lines", {"scalerank", "featurecla"});
    for (tShape& shape : shapes) {
      if (shape.values[0] == "0") shape.values[0] = "8";  // here it means that there is no rank
    }
    ForRanks(kProvinceBands, shapes, [&](const tRankBand& band, const auto& borders) {
      tPaths lines;
      for (const tShape* border : borders) {
        if (border->values[1].find("statistical") != std::string::npos) continue;
        for (tPath& path : Paths(*border)) lines.push_back(std::move(path));
      }
      tDefinition kind =
          Definition(tType::Area, "Borders", "Provinces", kLayerProvinces, band.largest);
      kind.areaBands = {{{.outline = tLineStyle{kMapProvince}}}};
      tiling.AddLines(map.Define(kind), std::move(lines));
    });
  }

  void Finish() {
    tiling.MoveInto(
        map,
        {.kind = tSectionKind::Base,
         .isOverlay = false,
         .drawn = level.scales,
         .preferred = {level.scales.largest, std::max(level.scales.smallest, kFinestUsefulScale)},
         .isListed = false},
        level.blocksInSection);
  }

 private:
  tDefinition Definition(tType type, const char* group, const char* name, int layer,
                         double largest) const {
    return {.type = type,
            .group = group,
            .layerName = name,
            .layer = layer,
            .largest = largest,
            .smallest = kSmallestLineScale,
            .fields = kAreaRings,
            .metresPerUnit = level.metresPerUnit};
  }

  /** The first value of each shape is its rank. */
  void ForRanks(std::span<const tRankBand> bands, const std::vector<tShape>& shapes, auto add) {
    int firstRank = 0;
    for (const tRankBand& band : bands) {
      if (band.largest <= level.scales.smallest) return;
      std::vector<const tShape*> inBand;
      for (const tShape& shape : shapes) {
        const int rank = std::atoi(shape.values[0].c_str());
        if (rank >= firstRank && rank <= band.lastRank) inBand.push_back(&shape);
      }
      add(band, inBand);
      firstRank = band.lastRank + 1;
    }
  }

  tPaths Paths(const tShape& shape, double speckMetres = 0) const {
    tPaths paths;
    for (const auto& part : shape.parts) {
      tPath& path = paths.emplace_back();
      for (size_t i = 0; i < part.size(); ++i) {
        const auto add = [&](double longitude) {
          path.push_back(Projected(part[i].latitude, longitude, level.metresPerUnit));
        };
        if (!IsOnDateLine(part[i])) {
          add(part[i].longitude);
          continue;
        }
        // Land that was cut there reaches straight beyond it, so that its halves meet unseen.
        const double line = std::copysign(180, part[i].longitude);
        if (i > 0 && !IsOnDateLine(part[i - 1])) add(line);
        add(line * 1.002);
        if (i + 1 < part.size() && !IsOnDateLine(part[i + 1])) add(line);
      }
    }
    return Simplified(paths, level.toleranceMetres, speckMetres, level.metresPerUnit);
  }

  tMap& map;
  const tLevel& level;
  tTiling tiling;
};

}  // namespace

void AddWaterAndLines(tMap& map) {
  for (const tLevel& level : kLevels) {
    tLevelMaker maker(map, level);
    maker.AddWater();
    maker.AddRivers();
    maker.AddProvinces();
    maker.AddBorders();
    maker.Finish();
  }
}

}  // namespace mapmaker
