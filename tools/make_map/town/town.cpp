#include "make_map/town/town.h"

#include <stdexcept>

#include "graphics/colours.h"
#include "graphics/map_colours.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/tiling.h"
#include "make_map/town/house_numbers.h"
#include "make_map/town/town_labels.h"

namespace mapmaker {
namespace {

/** Each holds all that shows at its scales; the searches are led to the finest. */
struct tLevel {
  tScales scales;
  int blockMetres;
  double toleranceMetres;
};
constexpr tLevel kLevels[] = {
    {{5, 0}, 512, 0},
    {{20, 5}, 2048, 3},
    {{80, 20}, 8192, 10},
    {{310, 80}, 32000, 40},
};
constexpr double kLargestFilledScale = 20;
constexpr int kLargestTownMetres = 400000;
constexpr int kRoadSubLevels = 4;  // all edges, then the three levels

tDefinition AreaDefinition(const tAreaKind& kind, bool named, int tier) {
  tAreaStyle style{kind.fill};
  if (kind.edge != kNoFill) style.outline = tLineStyle{kind.edge};
  return {.type = tType::Area,
          .group = kind.group,
          .layerName = kind.name,
          .layer = kind.layer + tier,
          .largest = kind.largest,
          .searchFlags = named ? kSearchable : 0,
          .fields = kAreaRings | (named ? +kAreaName : 0),
          .areaBands = {{style}}};
}

/** All water lies over all shores and covers their inner half, so that no line is left where two of its
 *  areas meet. */
tDefinition ShoreDefinition(const tAreaKind& water) {
  return {.type = tType::Area,
          .group = water.group,
          .layerName = water.name,
          .layer = kLayerShores,
          .largest = water.largest,
          .fields = kAreaRings,
          .areaBands = {{{.outline = tLineStyle{kMapCoast, 3}}}}};
}

/** From afar a road is a plain line in the colour of its edge, closer it is filled. */
std::vector<tBand<tLineStyle>> RoadBands(const tWayKind& kind) {
  if (kind.edge == kNoFill) return {{kind.line}};
  const double filledFrom = std::min(kind.largest / 2, kLargestFilledScale);
  const tLineStyle far{kind.edge, kind.level == 3 ? 2 : 1};
  tLineStyle edge = kind.line, fill = kind.line;
  edge.colour = kind.edge;
  fill.unit = tWidth::MetresInset;
  fill.insetPixels = 1;
  return {{far, filledFrom}, {edge}, {fill, 0, kind.level}};
}

tDefinition WayDefinition(const tWayKind& kind) {
  const bool isStreet = kind.use == tWayUse::Street || kind.use == tWayUse::Highway;
  if (kind.use == tWayUse::Unseen) {
    return {.type = tType::Road,
            .layer = kind.layer,
            .largest = kind.largest,
            .fields = kRoadVertices | kRoadName | kRoadPlace};
  }
  return {.type = tType::Road,
          .group = kind.group,
          .layerName = kind.name,
          .layer = kind.layer,
          .largest = kind.largest,
          .subLevels = kind.layer == kLayerRoads ? kRoadSubLevels : 1,
          .searchFlags = kSearchable,
          .fields = kRoadVertices | (kind.use == tWayUse::Contour ? kRoadHeight : kRoadName) |
                    (isStreet ? +kRoadPlace : 0),
          .vertexFields = kVertexPosition | (isStreet ? +kVertexHouses : 0),
          .roadBands = RoadBands(kind)};
}

class tTownMaker {
 public:
  explicit tTownMaker(const tTown& town)
      : town(town), map{.name = town.name, .source = town.source} {}

  tMap Make() {
    // The world has it too, but is put away while a chart is shown.
    map.Define({.group = "Search All", .searchFlags = kOffered});
    labels = TownLabels(town, map);
    for (const tLevel& level : kLevels) AddLevel(level);
    AddHighways();
    AddTerrain();
    AddCloseness();
    return std::move(map);
  }

 private:
  /** Only what the town has is defined, so that the unit lists no empty categories. */
  int DefinitionOf(const tTownArea& area) {
    const auto [entry, isNew] =
        areaDefinitions.try_emplace({area.kind, !area.name.empty(), area.tier});
    if (isNew)
      entry->second = map.Define(AreaDefinition(*area.kind, !area.name.empty(), area.tier));
    return entry->second;
  }
  int ShoreOf(const tAreaKind& water) {
    const auto [entry, isNew] = shoreDefinitions.try_emplace(&water);
    if (isNew) entry->second = map.Define(ShoreDefinition(water));
    return entry->second;
  }
  int DefinitionOf(const tWay& way) {
    const auto [entry, isNew] = wayDefinitions.try_emplace(way.kind);
    if (isNew) entry->second = map.Define(WayDefinition(*way.kind));
    return entry->second;
  }

  void AddLevel(const tLevel& level) {
    const double smallest = level.scales.smallest, tolerance = level.toleranceMetres;
    const bool isFinest = smallest == 0;
    tTiling tiling(town.box, {level.blockMetres, level.blockMetres});
    for (const tTownArea& area : town.areas) {
      if (area.kind->largest <= smallest) continue;
      const tPaths rings = Simplified(area.rings, tolerance, 3 * tolerance);
      tiling.AddArea(DefinitionOf(area), {area.name, rings});
      if (area.kind->fill == kMapWater) tiling.AddArea(ShoreOf(*area.kind), {.rings = rings});
    }
    for (const tWay& way : town.ways) {
      if (way.kind->largest <= smallest) continue;
      tiling.AddRoad(DefinitionOf(way),
                     {way.name.empty() ? way.route : way.name, Simplified(way.path, tolerance),
                      way.heightMetres, town.PlaceAt(MiddleOf(way.path))});
    }
    for (const tLabel& label : labels) {
      if (ScaleOfPriority(label.point.priority) <= smallest) continue;
      tiling.AddPoint(label.definition, label.point);
    }
    if (isFinest) NumberHouses(Streets(tiling), town.houses);
    tiling.MoveInto(map, {.drawn = level.scales,
                          .outline = isFinest && town.hasFrame ? town.box.Ring() : tPath{},
                          .isListed = isFinest});
  }

  std::vector<tRoadRecord*> Streets(tTiling& tiling) const {
    std::vector<tRoadRecord*> streets;
    for (const tWayKind& kind : WayKinds()) {
      const auto found = wayDefinitions.find(&kind);
      if (found == wayDefinitions.end()) continue;
      if (!(map.definitions[found->second].vertexFields & kVertexHouses)) continue;
      for (tRoadRecord* road : tiling.Roads(found->second)) streets.push_back(road);
    }
    return streets;
  }

  /** Once more, never drawn: where the search for the nearest highway looks. */
  void AddHighways() {
    constexpr int kBlockMetres = 8192;
    tTiling tiling(town.box, {kBlockMetres, kBlockMetres});
    const int definition =
        map.Define({.type = tType::Road,
                    .layer = kLayerRoads,
                    .searchFlags = kNearestLine,
                    .fields = kRoadName | kRoadStreet | kRoadVertices | kRoadPlace,
                    .vertexFields = kVertexPosition | kVertexHouses});
    for (const tWay& way : town.ways) {
      if (way.kind->use != tWayUse::Highway || HighwayName(way).empty()) continue;
      tiling.AddRoad(definition, {.name = HighwayName(way),
                                  .path = Simplified(way.path, 0),
                                  .place = town.PlaceAt(MiddleOf(way.path))});
    }
    tiling.MoveInto(map, {.kind = tSectionKind::Lines, .isOverlay = false, .drawn{}, .preferred{}});
  }

  void AddTerrain() {
    if (!town.terrain) return;
    const int definition = map.Define({.type = tType::Tile,
                                       .group = "Terrain",
                                       .layer = kLayerTerrain,
                                       .subLevels = 2,
                                       .showFlags = kGroupStartsHidden,
                                       .fields = kTileHead | kTileWeights | kTileData | kTileMask});
    tSection section = OneBlockSection(town.terrain->box);
    section.drawn.largest = std::end(kLevels)[-1].scales.largest;
    section.grid.blocks[0].records[definition].push_back(town.terrain->heights);
    map.sections.push_back(std::move(section));
  }

  /** Tells the unit that it may come this close. One that was drawn would hide the world. */
  void AddCloseness() {
    constexpr double kBelowTheWorldsFinest = 64;
    tSection section = OneBlockSection(town.box);
    section.kind = tSectionKind::Base;
    section.isOverlay = false;
    section.drawn = {};
    section.preferred = {kBelowTheWorldsFinest, 0};
    map.sections.push_back(std::move(section));
  }

  const tTown& town;
  tMap map;
  std::vector<tLabel> labels;
  std::map<std::tuple<const tAreaKind*, bool, int>, int> areaDefinitions;
  std::map<const tAreaKind*, int> shoreDefinitions;
  std::map<const tWayKind*, int> wayDefinitions;
};

}  // namespace

tShared<tPlace> tTown::PlaceAt(tPoint at) const {
  const auto nearest = std::ranges::min_element(
      centres, {}, [&](const tCentre& centre) { return Distance(centre.at, at); });
  return nearest == centres.end() ? tShared<tPlace>(place) : nearest->place;
}

tMap TownMap(const tTown& town) {
  if (town.box.IsEmpty()) throw std::runtime_error("there is nothing to make a map of");
  if (std::max(town.box.Width(), town.box.Height()) > kLargestTownMetres) {
    throw std::runtime_error("that is too large for a town, or lies across the 180th meridian");
  }
  return tTownMaker(town).Make();
}

}  // namespace mapmaker
