#include "make_map/town/osm_file.h"

#include <readosm.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <unordered_map>

#include "graphics/colours.h"
#include "make_map/shapes/cutting.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/regions.h"
#include "make_map/town/countries.h"
#include "make_map/town/lake_names.h"
#include "make_map/town/osm_bounds.h"
#include "make_map/town/osm_tags.h"
#include "make_map/town/overlaps.h"
#include "make_map/town/sea.h"
#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

tOsmTags TagsOf(const auto& object) {
  tOsmTags tags;
  for (int i = 0; i < object.tag_count; ++i) tags.Add(object.tags[i].key, object.tags[i].value);
  return tags;
}

bool IsRing(const tPath& path) { return path.size() > 3 && path.front() == path.back(); }

bool IsWet(const tAreaKind& kind) {
  return kind.layer == kLayerLakes || kind.layer == kLayerShallows;
}

struct tNamedTown {
  std::string name;
  int people;
  tPoint at;
};

struct tRoundabout {  // or a piece of one
  std::string name;
  tPath path;
};

/** Of a lake, a river or what dries at low water, where some edges are not in the extract. */
struct tCutArea {
  const tAreaKind* kind;
  std::string name;
  tPaths edges, holes;
};

using tBoxedRings = std::vector<std::pair<tBox, tPath>>;

tBoxedRings WithBoxes(const tPaths& rings) {
  tBoxedRings boxed;
  for (const tPath& ring : rings) boxed.emplace_back(BoxOf(ring), ring);
  return boxed;
}

/** What of an area lies in a water, of which only the rings near it are looked at. */
tPaths PartIn(const tBoxedRings& water, const tPaths& area) {
  tBox reach;
  for (const tPath& ring : area) reach.Add(ring);
  tPaths near;
  for (const auto& [box, ring] : water) {
    const tBox shared = box.SharedWith(reach);
    if (shared.x0 < shared.x1 && shared.y0 < shared.y1)
      std::ranges::move(Clipped({ring}, tFigure::Rings, reach), std::back_inserter(near));
  }
  return Shared(area, near);
}

class tOsmReader {
 public:
  void Take(const readosm_node& node) {
    const tPoint at = Projected(node.latitude, node.longitude);
    nodes[node.id] = at;
    const tOsmTags tags = TagsOf(node);
    if (tags.IsEmpty()) return;
    if (tags["highway"] == "motorway_junction") {
      town.exits.push_back({tags["ref"], tags.ExitLeadsTo(), at});
    }
    if (!tags["place"].empty()) NoteName(tags);
    if (const int people = tags.People(); people > 0 && !tags.Name().empty()) {
      towns.push_back({tags.Name(), people, at});
    }
    AddPlace(tags, at);
  }

  void Take(const readosm_way& way) {
    // An extract may lack the nodes beyond its edge: lines break there, rings take the short cut.
    tPath whole;
    tPaths stretches(1);
    for (int i = 0; i < way.node_ref_count; ++i) {
      const auto node = nodes.find(way.node_refs[i]);
      if (node == nodes.end()) {
        stretches.emplace_back();
        continue;
      }
      whole.push_back(node->second);
      stretches.back().push_back(node->second);
    }
    if (whole.empty()) return;
    const bool isClosed = way.node_refs[0] == way.node_refs[way.node_ref_count - 1];
    if (isClosed && whole.front() != whole.back()) whole.push_back(whole.front());
    ways[way.id] = whole;

    const tOsmTags tags = TagsOf(way);
    if (!tags["highway"].empty()) NoteName(tags);
    if (tags["highway"].ends_with("_link")) {
      for (tTownExit& exit : town.exits) {
        if (exit.at == whole.front() && exit.leadsTo.empty()) exit.leadsTo = tags.ExitLeadsTo();
      }
    }
    if (tags["natural"] == "coastline") coastlines.push_back(whole);
    if (tags["junction"] == "roundabout" || tags["junction"] == "circular") {
      roundabouts.push_back({tags.Name(), whole});
    }
    const size_t areaNumber = town.areas.size();
    const bool isArea = IsRing(whole) && AddArea(tags, tags.Name(), {whole});
    if (town.areas.size() > areaNumber) areaOfWay[way.id] = areaNumber;
    if (!isArea) AddWays(tags, stretches);
    AddPlace(tags, MiddleOf(whole));
  }

  void Take(const readosm_relation& relation) {
    const tOsmTags tags = TagsOf(relation);
    if (tags["type"] != "multipolygon") return;
    const tAreaKind* kind = tags.KindAmong(AreaKinds());
    std::string name = tags.Name();
    tPaths edges, holes;
    std::vector<tTownArea*> areasOfEdges;
    bool isCut = false;
    for (const readosm_member& member : std::span(relation.members, relation.member_count)) {
      const bool isHole = member.role && std::string_view(member.role) == "inner";
      const auto way = ways.find(member.id);
      if (member.member_type != READOSM_MEMBER_WAY) continue;
      if (way == ways.end()) {
        isCut |= !isHole;
        continue;
      }
      (isHole ? holes : edges).push_back(way->second);
      const auto area = areaOfWay.find(member.id);
      if (!isHole && area != areaOfWay.end()) areasOfEdges.push_back(&town.areas[area->second]);
    }
    edges = Joined(std::move(edges), true);
    holes = Joined(std::move(holes), true);
    tPaths shores = TakeOpen(edges);
    isCut |= !shores.empty();
    // In a lake that is all there, an island that is not takes the short cut, too.
    const bool isWhole = kind && !isCut;
    for (tPath& hole : TakeOpen(holes)) {
      if (isWhole) hole.push_back(hole.front());
      (isWhole ? holes : shores).push_back(std::move(hole));
    }

    // Often the edge has the tags, too, or it alone. It knows nothing of the holes. Those of a nature
    // reserve are none of the lake that it surrounds.
    for (tTownArea* area : areasOfEdges) {
      if (tags.HasOnly("type")) CutOut(area->rings, holes);
      if (kind != area->kind) continue;
      if (name.empty()) name = area->name;
      area->rings.clear();
    }
    const tPaths islands = CutOut(edges, std::move(holes));
    if (kind && (IsWet(*kind) || kind->driesAtSea) && isCut) {
      cutAreas.push_back({kind, name, shores, islands});
    }
    if (edges.empty()) return;
    if (!AddArea(tags, name, edges)) AddWays(tags, edges);
    AddPlace(tags, MiddleOf(edges.front()));
  }

  tTown Finish(const std::string& fileName, const tBox& bounds) {
    town.source = "(c) OpenStreetMap contributors, ODbL";
    town.hasFrame = true;
    for (tHouse& house : town.houses) {
      house.street = Shown(house.street);
      Translate(house.place);
    }
    const std::string country = Commonest(&tPlace::country);
    town.place = {LargestTown(), "", Commonest(&tPlace::state), CountryName(country)};
    if (town.place.city.empty()) town.place.city = fileName;
    town.name = town.place.city;
    for (const auto& [name, people, at] : towns) {
      town.centres.push_back({at, tPlace{name, "", town.place.state, town.place.country}});
    }
    for (tHouse& house : town.houses) Complete(house.place, house.at);
    const bool numberFirst = std::string_view("US CA GB IE AU NZ FR").find(country) != country.npos;
    for (size_t i = 0; i < town.points.size(); ++i) {
      Translate(town.points[i].place);
      Complete(town.points[i].place, town.points[i].at);
      town.points[i].address =
          pointTags[i].AddressLine(Shown(pointTags[i]["addr:street"]), numberFirst);
    }
    FindBox(bounds);
    if (!town.box.IsEmpty()) AddGroundAndWater();
    std::erase_if(town.areas, [](const tTownArea& area) {
      return area.rings.empty() || area.kind->fill == kNoFill;
    });
    PlaceLakeNames(town);
    LeadToRoundabouts();
    PutOverlapsInTiers(town.areas);
    return std::move(town);
  }

 private:
  void NoteName(const tOsmTags& tags) {
    if (!CanBeShown(tags["name"]) && !tags.Name().empty()) shownNames[tags["name"]] = tags.Name();
  }

  /** Addresses name streets and towns in the local script, which the unit may not have. */
  std::string Shown(const std::string& name) const {
    if (CanBeShown(name)) return name;
    const auto found = shownNames.find(name);
    return found == shownNames.end() ? "" : found->second;
  }

  void Translate(tPlace& place) const {
    for (std::string* part : {&place.city, &place.state, &place.country}) *part = Shown(*part);
  }

  static tPaths TakeOpen(tPaths& paths) {
    const auto open = std::ranges::partition(paths, IsRing);
    tPaths taken(std::make_move_iterator(open.begin()), std::make_move_iterator(open.end()));
    paths.erase(open.begin(), open.end());
    return taken;
  }

  bool AddArea(const tOsmTags& tags, const std::string& name, const tPaths& rings) {
    const tAreaKind* kind = tags.KindAmong(AreaKinds());
    if (kind) town.areas.push_back({kind, name, rings});
    if (kind && kind->layer == kLayerPiers) streets.Add(rings.front());
    return kind && tags["highway"].empty();
  }

  void AddWays(const tOsmTags& tags, const tPaths& paths) {
    const tWayKind* kind = tags.KindAmong(WayKinds());
    const std::string name = tags.Name();
    // A street may be known from nothing but a platform or a building site.
    const bool isStreet = !tags["highway"].empty() && !tags.KindAmong(PointKinds());
    if (!kind && !name.empty() && isStreet) kind = KindOf(WayKinds(), "path");
    const std::string tunnel = tags["tunnel"];
    const bool isHidden = (tunnel == "yes" || tunnel == "culvert") && tags["boat"] != "yes";
    if (!kind || (kind->use == tWayUse::Line && isHidden)) return;
    // On most piers there is a path.
    const tWayKind* pier = KindOf(WayKinds(), "pier");
    const bool isPier = tags.KindAmong(std::span(pier, 1));
    const bool leadsOut = !tunnel.empty() || !tags["bridge"].empty();
    const bool isTravelled = kind->use != tWayUse::Line || tags["waterway"] == "canal";
    for (const tPath& path : paths) {
      if (path.size() < 2) continue;
      town.ways.push_back({kind, name, path, kind->use == tWayUse::Highway ? tags.Route() : ""});
      if (isPier && kind != pier && !IsRing(path)) town.ways.push_back({pier, "", path});
      if (isPier || (isTravelled && !leadsOut)) streets.Add(path);
      if (!isPier && !leadsOut) dryWays[kind->layer].push_back(path);
    }
  }

  void AddPlace(const tOsmTags& tags, tPoint at) {
    if (const int number = tags.HouseNumber()) {
      town.houses.push_back({tags["addr:street"], number, at, tags.Place()});
    }
    const tPointKind* kind = tags.KindAmong(PointKinds());
    if (!kind) return;
    const std::string name = tags.Name().empty() ? std::string(kind->nameless) : tags.Name();
    if (name.empty()) return;
    town.points.push_back({kind, name, at, tags.Place(), "", tags.Phone(), tags.Amenities()});
    pointTags.push_back(tags);
  }

  std::string Commonest(std::string tPlace::*part) const {
    std::map<std::string, int> counts{{"", 0}};
    for (const tHouse& house : town.houses) {
      if (!(house.place.*part).empty()) ++counts[house.place.*part];
    }
    return std::ranges::max_element(counts, {}, [](const auto& row) { return row.second; })->first;
  }

  /** Without any on the map, the one that most addresses name. */
  std::string LargestTown() const {
    const auto largest = std::ranges::max_element(towns, {}, &tNamedTown::people);
    return largest == towns.end() ? Commonest(&tPlace::city) : largest->name;
  }

  /** Addresses leave out what goes without saying, and write it in many ways. */
  void Complete(tPlace& place, tPoint at) const {
    place.country = CountryName(place.country);
    const bool isName = place.city.find_first_not_of("0123456789") != std::string::npos;
    if (!isName) place.city = town.PlaceAt(at)->city;
    if (place.state.empty() || place.city == town.place.city) place.state = town.place.state;
    if (place.country.empty() || place.city == town.place.city) place.country = town.place.country;
  }

  /** Streets lead out of an extract, and it may hold whole ferry lines, and with them a terminal in
   *  another country. */
  void FindBox(const tBox& bounds) {
    constexpr int kLeastReachMetres = 3000;
    if (streets.IsEmpty()) {
      for (const tTownPoint& point : town.points) streets.Add(point.at);
    }
    // Where no street leads, there may be islets and the other end of a lake.
    const auto widenBy = [&](const tPaths& shores) {
      for (const tPath& shore : shores) {
        if (!bounds.IsEmpty()) streets.Add(shore);
      }
    };
    widenBy(coastlines);
    for (const tTownArea& area : town.areas) {
      if (IsWet(*area.kind)) widenBy(area.rings);
    }
    for (const tCutArea& area : cutAreas) {
      if (IsWet(*area.kind)) widenBy(area.edges), widenBy(area.holes);
    }
    if (streets.IsEmpty()) return;
    const int least = static_cast<int>(kLeastReachMetres * StretchAt({streets.x0, streets.y0}));
    const tBox reach =
        streets.Widened(std::max({least, streets.Width() / 2, streets.Height() / 2}));
    town.box = reach.SharedWith(bounds);
    if (bounds.IsEmpty() || town.box.Width() <= 0 || town.box.Height() <= 0) {
      town.box = streets;
      const auto include = [&](const auto& things) {
        for (const auto& thing : things) {
          if (reach.Contains(thing.at)) town.box.Add(thing.at);
        }
      };
      include(town.points);
      include(town.houses);
      town.box = town.box.Widened(1);
    }
    const auto isOutside = [&](const auto& thing) { return !town.box.Contains(thing.at); };
    std::erase_if(town.points, isOutside);
    std::erase_if(town.exits, isOutside);
    std::erase_if(town.houses, isOutside);
  }

  /** The streets at a roundabout end all round it. Led on to its middle, they meet, and do so once. */
  void LeadToRoundabouts() {
    tPaths pieces;
    for (const tRoundabout& piece : roundabouts) pieces.push_back(piece.path);
    std::map<tPoint, tPoint> middles;
    for (const tPath& ring : Joined(std::move(pieces), false)) {
      for (tPoint at : ring) middles[at] = MiddleOf(ring);
    }
    const tWayKind* unseen = KindOf(WayKinds(), "meeting");
    std::vector<tWay> leads;
    for (const tWay& way : town.ways) {
      const std::string& name = way.name.empty() ? way.route : way.name;
      if (way.kind->use == tWayUse::Line || name.empty()) continue;
      for (tPoint end : {way.path.front(), way.path.back()}) {
        // A street that goes on round the ring meets the others there.
        const auto isItself = [&](const tRoundabout& piece) {
          return piece.name == name && std::ranges::count(piece.path, end) > 0;
        };
        const auto middle = middles.find(end);
        if (middle == middles.end() || std::ranges::any_of(roundabouts, isItself)) continue;
        leads.push_back({unseen, name, {end, middle->second}});
      }
    }
    std::ranges::move(leads, std::back_inserter(town.ways));
  }

  /** Some places along the ways of a layer, spread over the town. */
  tPath PlacesOn(int layer) {
    constexpr size_t kEnough = 500;
    const tPaths ways = Clipped(std::move(dryWays[layer]), tFigure::Lines, town.box);
    tPath places;
    for (size_t i = 0; i < ways.size(); i += ways.size() / kEnough + 1) {
      const tPath& way = ways[i];
      places.push_back(Between(way[(way.size() - 1) / 2], way[way.size() / 2], 0.5));
    }
    return places;
  }

  /** The world's coast is too coarse for a town, so the town brings its own land and sea. */
  void AddGroundAndWater() {
    constexpr double kMostOnBridges = 0.2;
    const tPaths sea = SeaRings(WithoutGaps(coastlines, town.box), town.box);
    town.areas.push_back({KindOf(AreaKinds(), "ground"), "", {town.box.Ring()}});
    town.areas.push_back({KindOf(AreaKinds(), "sea"), "", sea});
    tPath onLand, atSea;
    for (tPoint at : PlacesAllOver(town.box)) (Fills(sea, at) ? atSea : onLand).push_back(at);
    const tPath onRoads = PlacesOn(kLayerRoads), onPaths = PlacesOn(kLayerPaths);
    // In winter a path may cross the ice.
    const tPath& ashore = onRoads.empty() ? onPaths : onRoads;
    for (const auto& [kind, name, edges, holes] : cutAreas) {
      const bool isLake = kind->layer == kLayerLakes;
      const tPath elsewhere = isLake ? tPath{} : kind->driesAtSea ? atSea : onLand;
      tPaths rings = WaterRings(edges, holes, town.box, elsewhere);
      // Roads lead over flats and through deserts, but not through lakes, so it lies on the other side.
      if (isLake && holes.empty() && ShareUnder(rings, ashore) > 0.5)
        rings.push_back(town.box.Ring());
      if (!isLake || ShareUnder(rings, onRoads) <= kMostOnBridges)
        town.areas.push_back({kind, name, rings});
    }
    PutShoalsInWater(sea);
  }

  /** A reef is often drawn in one line round its islands, or across those at its edge, and sand or
   *  mangroves on both sides of the coast. Land is what no water covers. */
  void PutShoalsInWater(const tPaths& sea) {
    constexpr double kLeastMetres = 20;
    std::vector<tPaths> waters;
    for (const tTownArea& area : town.areas) {
      if (area.kind->fill == kMapWater) waters.push_back(area.rings);
    }
    const tBoxedRings water = WithBoxes(Inside(United(waters), town.box)), openSea = WithBoxes(sea);
    std::vector<tTownArea> shoals;
    for (tTownArea& area : town.areas) {
      if (area.kind->driesAtSea) {
        shoals.push_back({KindOf(AreaKinds(), "shallows"), "", PartIn(openSea, area.rings)});
      }
      if (area.kind->layer != kLayerShallows) continue;
      tPaths wet = PartIn(water, area.rings);
      // Often the water leaves out the shoal itself, but for a sliver.
      const double narrowing = -kLeastMetres / 2 * StretchAt(MiddleOf(town.box.Ring()));
      if (!Widened(wet, narrowing).empty()) area.rings = std::move(wet);
    }
    std::ranges::move(shoals, std::back_inserter(town.areas));
  }

  tTown town;
  std::unordered_map<long long, tPoint> nodes;
  std::unordered_map<long long, tPath> ways;
  tPaths coastlines;
  std::unordered_map<long long, size_t> areaOfWay;  // its place among the town's
  std::vector<tRoundabout> roundabouts;
  tBox streets;  // canals and piers, without what leads to a place that may not be there
  std::map<int, tPaths> dryWays;  // ways without bridges and piers, by their layer
  std::vector<tCutArea> cutAreas;
  std::map<std::string, std::string> shownNames;
  std::vector<tOsmTags> pointTags;
  std::vector<tNamedTown> towns;
};

template <class tObject>
int Take(const void* reader, const tObject* object) {
  static_cast<tOsmReader*>(const_cast<void*>(reader))->Take(*object);
  return READOSM_OK;
}

void Parse(const std::string& path, tOsmReader& reader, readosm_node_callback onNode,
           readosm_way_callback onWay, readosm_relation_callback onRelation) {
  const void* file = nullptr;
  int result = readosm_open(path.c_str(), &file);
  if (result == READOSM_OK) result = readosm_parse(file, &reader, onNode, onWay, onRelation);
  readosm_close(file);
  if (result == READOSM_INVALID_SUFFIX)
    throw std::runtime_error("the name has to end in \".osm\" or \".osm.pbf\": " + path);
  if (result != READOSM_OK) throw std::runtime_error("cannot read " + path);
}

}  // namespace

tTown ReadOsmTown(const std::string& path) {
  std::ifstream start(path, std::ios::binary);
  const tBox bounds = OsmBounds(start);
  tOsmReader reader;
  // What a query has fetched often tells the ways before their nodes.
  Parse(path, reader, Take<readosm_node>, nullptr, nullptr);
  Parse(path, reader, nullptr, Take<readosm_way>, nullptr);
  Parse(path, reader, nullptr, nullptr, Take<readosm_relation>);
  return reader.Finish(std::filesystem::path(path).stem().stem(), bounds);
}

}  // namespace mapmaker
