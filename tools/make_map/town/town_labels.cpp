#include "make_map/town/town_labels.h"

#include <cmath>
#include <numbers>
#include <set>

#include "graphics/map_colours.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/symbols.h"
#include "make_map/town/exit_order.h"

namespace mapmaker {
namespace {

constexpr int kGapPixels = 3;
constexpr double kLargestExitScale = 20;
constexpr int kServiceMetres = 800;
constexpr int kMostOfAKind = 4;

/** Who gets room first. A point's rank is its kind's place in the table, which begins with names. */
constexpr double kExitRank = 6.5, kRouteRank = 6.6, kStreetRank = 12;

tPointStyle Text(int size, int colour) {
  return {.labelFlags = kLabelCentred | kLabelMiddle,
          .textSize = size,
          .textColour = colour,
          .haloColour = kMapHalo};
}

tPointStyle Sign(int colour) {
  tPointStyle style = Text(11, kMapSignInk);
  style.boxColour = style.haloColour = colour;
  return style;
}

/** So that the text is never upside down. */
int SlantDegrees(tPoint from, tPoint to) {
  const double degrees = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi;
  const int slant = static_cast<int>(std::lround(std::remainder(degrees, 180)));
  return slant == -90 ? 90 : slant;
}

class tLabelMaker {
 public:
  tLabelMaker(const tTown& town, tMap& map) : town(town), map(map) {}

  std::vector<tLabel> Make() {
    for (const tPointKind& kind : PointKinds()) AddPoints(kind);
    for (const tWayKind& kind : WayKinds()) AddNames(kind);
    AddRoutes();
    AddExits();
    ThinLabels(labels, map, kGapPixels);
    return std::move(labels);
  }

 private:
  /** Of a highway. */
  struct tPiece {
    const tPath* path;
    tBox reach;
  };

  int Define(tDefinition definition, const tPointStyle& style) {
    definition.fields |= kPointName | kPointVertex;
    definition.vertexFields |= kVertexPriority;
    definition.pointBands = ThinnedBands(style, definition.largest);
    return map.Define(std::move(definition));
  }

  void AddPoints(const tPointKind& kind) {
    if (std::ranges::count(town.points, &kind, &tTownPoint::kind) == 0) return;
    const bool isName = kind.picture.empty();
    tPointStyle style = Text(kind.textSize, isName ? kind.colour : kMapInk);
    if (!isName) {
      style.symbol = symbols[&kind] = map.AddSymbol(SignSymbol(kind.picture, kind.colour));
      style.labelFlags = kLabelToTheRight | kLabelMiddle;
      style.labelOffset = {map.symbols[style.symbol].width / 2 + 3, 0};
    }
    const int definition = Define({.group = kind.group,
                                   .layerName = kind.name,
                                   .layer = isName ? kLayerTowns : kLayerPoints,
                                   .largest = kind.largest,
                                   .searchFlags = kOffered | kSearchable,
                                   .fields = kPointPlace | kPointAddressLine | kPointPhoneLine},
                                  style);
    for (const tTownPoint& point : town.points) {
      if (point.kind != &kind) continue;
      labels.push_back({definition,
                        {.name = point.name,
                         .at = {point.at},
                         .place = point.place,
                         .addressLine = point.address,
                         .phoneLine = point.phone},
                        double(&kind - PointKinds().data()),
                        point.roomMetres});
    }
  }

  /** Offers places for `model` on each straight stretch: the middle first, then the quarters, and
   *  so on, as closer scales have room for more. */
  void AddAlong(const tPaths& paths, const tLabel& model, bool slants) {
    constexpr double kStraightWithinMetres = 6, kClosestMetres = 100;
    for (const tPath& path : Simplified(Joined(paths, true), kStraightWithinMetres, 0)) {
      for (size_t i = 1; i < path.size(); ++i) {
        const double length = Distance(path[i - 1], path[i]);
        for (int parts = 2; parts == 2 || length / parts > kClosestMetres; parts *= 2) {
          for (int part = 1; part < parts; part += 2) {
            tLabel& label = labels.emplace_back(model);
            label.point.at = {Between(path[i - 1], path[i], double(part) / parts)};
            label.isRepeated = true;
            label.rank += 100 / (100 + length / parts);
            if (!slants) continue;
            label.point.angleDegrees = SlantDegrees(path[i - 1], path[i]);
            label.roomMetres = 2 * length * std::min(part, parts - part) / parts;
          }
        }
      }
    }
  }

  void AddNames(const tWayKind& kind) {
    std::map<std::string, tPaths> named;
    for (const tWay& way : town.ways) {
      if (way.kind == &kind && !way.name.empty()) named[way.name].push_back(way.path);
    }
    if (named.empty() || kind.layer == kLayerRailways || kind.use == tWayUse::Unseen) return;
    const double largest = std::min(kind.largest, kind.level >= 2 ? 10.0 : 5.0);
    const int colour = kind.group == std::string_view("Water") ? kMapWaterInk
                       : kind.level == 0                       ? kMapSoftInk
                                                               : kMapInk;
    const int definition = Define({.group = kind.group,
                                   .layerName = kind.name,
                                   .layer = kLayerRoadNames,
                                   .largest = largest,
                                   .vertexFields = kVertexPosition | kVertexAngle},
                                  Text(11, colour));
    for (const auto& [name, paths] : named) {
      AddAlong(paths, {definition, {.name = name}, kStreetRank + 3 - kind.level}, true);
    }
  }

  void AddRoutes() {
    std::map<std::string, tPaths> routes;
    for (const tWay& way : town.ways) {
      if (!way.route.empty()) routes[way.route].push_back(way.path);
    }
    if (routes.empty()) return;
    const int definition =
        Define({.group = "Roads", .layerName = "Highways", .layer = kLayerRoadNames, .largest = 40},
               Sign(kMapSignBlue));
    for (const auto& [route, paths] : routes) {
      AddAlong(paths, {definition, {.name = route}, kRouteRank}, false);
    }
  }

  /** Those that a point lies on, else the nearest. */
  std::set<std::string> HighwaysAt(tPoint at) const {
    constexpr double kOnItMetres = 2;
    std::set<std::string> through;
    const std::string* nearest = nullptr;
    double least = kServiceMetres;
    for (const auto& [name, pieces] : highways) {
      for (const auto& [path, reach] : pieces) {
        if (!reach.Contains(at)) continue;
        const double distance = Nearest(*path, at).distance;
        if (distance < kOnItMetres) through.insert(name);
        if (distance < least) least = distance, nearest = &name;
      }
    }
    if (through.empty() && nearest) through.insert(*nearest);
    return through;
  }

  std::vector<tExitService> Services(const tPath& ramps, bool runsEast) {
    std::multimap<double, tExitService> near;
    for (const tTownPoint* point : travellersPoints) {
      const auto distance = [&](tPoint ramp) { return Distance(point->at, ramp); };
      const tPoint ramp = std::ranges::min(ramps, {}, distance);
      const double metres = distance(ramp) / StretchAt(ramp);
      if (metres >= kServiceMetres) continue;
      const char side = runsEast ? "SN"[point->at.y > ramp.y] : "WE"[point->at.x > ramp.x];
      near.emplace(metres, tExitService{point->name, side, point->kind->name, point->amenities,
                                        symbols.at(point->kind)});
    }
    // However many restaurants there are, there is room for fuel and a bed.
    std::map<std::string, int> counts;
    std::vector<tExitService> services;
    for (const auto& [metres, service] : near) {
      if (++counts[service.kind] <= kMostOfAKind) services.push_back(service);
    }
    return services;
  }

  void AddExits() {
    for (const tWay& way : town.ways) {
      if (way.kind->use != tWayUse::Highway || HighwayName(way).empty()) continue;
      highways[HighwayName(way)].push_back({&way.path, BoxOf(way.path).Widened(kServiceMetres)});
    }
    for (const tTownPoint& point : town.points) {
      if (point.kind->servesTravellers) travellersPoints.push_back(&point);
    }
    std::map<std::string, std::vector<tPlacedExit>> exitsOf;
    for (const tTownExit& exit : town.exits) {
      if (exit.number.empty() && exit.leadsTo.empty()) continue;  // no sign would lead there
      for (const std::string& name : HighwaysAt(exit.at)) exitsOf[name].emplace_back(&exit);
    }
    if (exitsOf.empty()) return;
    const int definition = Define({.group = "Roads",
                                   .layerName = "Exits",
                                   .layer = kLayerPoints,
                                   .largest = kLargestExitScale,
                                   .searchFlags = kSearchable,
                                   .fields = kPointPlace | kPointHighway | kPointExit},
                                  Sign(kMapSignGreen));
    for (auto& [name, exits] : exitsOf) AddExitsOf(name, exits, definition);
  }

  void AddExitsOf(const std::string& highway, std::vector<tPlacedExit>& exits, int definition) {
    tPaths paths;
    for (const tPiece& piece : highways.at(highway)) paths.push_back(*piece.path);
    const bool runsEast = PutInOrder(exits, paths);
    JoinSides(exits);
    int order = 0;
    for (const auto& [exit, along, ramps] : exits) {
      const bool hasNumber = !exit->number.empty();
      const std::string& sign = hasNumber ? exit->number : exit->leadsTo;
      order = std::max(order + 1, OrderAt(exit->at, runsEast));
      labels.push_back({definition,
                        {.name = "Exit " + sign,
                         .at = {exit->at},
                         .place = town.PlaceAt(exit->at),
                         .exit = tExit{highway, sign, hasNumber ? exit->leadsTo : "", exit->mile,
                                       order, Services(ramps, runsEast)}},
                        kExitRank});
    }
  }

  const tTown& town;
  tMap& map;
  std::map<const tPointKind*, int> symbols;
  std::map<std::string, std::vector<tPiece>> highways;
  std::vector<const tTownPoint*> travellersPoints;
  std::vector<tLabel> labels;
};

}  // namespace

std::vector<tLabel> TownLabels(const tTown& town, tMap& map) {
  return tLabelMaker(town, map).Make();
}

}  // namespace mapmaker
