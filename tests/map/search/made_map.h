#pragma once

#include "make_map/shapes/tiling.h"
#include "map/database/bench_maps/test_map.h"

/** A map of shops, cities, streets and exits that a test makes up. Points are {east, north} in map
 *  metres, which at the equator are metres. */
class tMadeMap {
 public:
  explicit tMadeMap(const mapmaker::tBox& box = {-5000, -5000, 5000, 5000}, int blockSize = 2000)
      : tiling(box, {blockSize, blockSize}) {
    using namespace mapmaker;
    const auto places = [](const char* group, const char* layerName) {
      return tDefinition{.group = group,
                         .layerName = layerName,
                         .layer = 600,
                         .searchFlags = kOffered | kSearchable,
                         .fields = kPointName | kPointVertex | kPointPlace};
    };
    map.Define(places("Shops", "Bakers"));
    map.Define(places("Shops", "Butchers"));
    map.Define(places("Cities", "Towns"));
    map.Define({.type = tType::Road,
                .layer = 300,
                .fields = kRoadStreet | kRoadVertices | kRoadPlaces,
                .vertexFields = kVertexPosition | kVertexHouses});
    map.Define({.layer = 600, .fields = kPointVertex | kPointHighway | kPointExit});
  }

  enum tKind : int { kBaker, kButcher, kCity, kStreet, kExit };

  /** A further kind of points, in a category of its own. */
  tKind Category(const std::string& name, const mapmaker::tSymbol& symbol) {
    using namespace mapmaker;
    return static_cast<tKind>(map.Define({.group = name,
                                          .layerName = name,
                                          .layer = 600,
                                          .searchFlags = kOffered | kSearchable,
                                          .fields = kPointName | kPointVertex,
                                          .pointBands = {{{.symbol = map.AddSymbol(symbol)}}}}));
  }

  tMadeMap& Point(const std::string& name, mapmaker::tPoint at, tKind kind = kBaker) {
    tiling.AddPoint(kind, {.name = name, .at = {at}});
    return *this;
  }
  /** Is not cut into blocks, so that its houses and gaps stay as they are. */
  tMadeMap& Street(const std::string& name, mapmaker::tPath path, mapmaker::tPlace place = {},
                   std::vector<mapmaker::tHouseRun> houses = {}) {
    streets.push_back(mapmaker::tRoadRecord{name, path, 0, place, place, houses});
    return *this;
  }
  tMadeMap& Exit(const std::string& highway, int order, mapmaker::tPoint at,
                 std::vector<mapmaker::tExitService> services = {}) {
    tiling.AddPoint(
        kExit, {.at = {at},
                .exit = mapmaker::tExit{highway, std::to_string(order), "", 0, order, services}});
    return *this;
  }

  std::string Bytes(int version = 10) const {
    mapmaker::tMap whole = map;
    whole.version = version;
    mapmaker::tTiling(tiling).MoveInto(whole, {});
    whole.sections.push_back(mapmaker::OneBlockSection({-5000, -5000, 5000, 5000}));
    if (!streets.empty()) whole.sections.back().grid.blocks[0].records[kStreet] = streets;
    const std::vector<std::uint8_t> file = mapmaker::MapFile(whole);
    return {file.begin(), file.end()};
  }

 private:
  /** Two of one name would be two editions. */
  static inline int made = 0;
  mapmaker::tMap map{.name = "Made " + std::to_string(++made)};
  mapmaker::tTiling tiling;
  std::vector<mapmaker::tRecord> streets;
};

/** A search index of "Austria" (flags 2; "Graz" and "Vienna"), "Belgium", "Netherlands" and
 *  "Netherlands Antilles". Vienna has the pairs "Prater" and "Ringstrasse". */
inline std::string MadeSearchIndex() {
  tBytes file = tBytes().U32(0).Text("V1.2.0").Text("EUROPE");
  const auto name = [&](const std::string& text) {
    tBytes entry = tBytes().Add((text + std::string(8, 0)).substr(0, 8));
    entry.U32(text.size() > 8 ? file.size() : 0);
    file.Text(text);
    return std::string(entry);
  };
  const auto table = [&](const std::vector<std::string>& entries) {
    const std::size_t position = file.size();
    file.U32(entries.size());
    for (const std::string& entry : entries) file.Add(entry);
    return position;
  };
  const auto pairs =
      table({name("Prater") + name("Leopoldstadt"), name("Ringstrasse") + name("Centre")});
  const auto cities = table({name("Graz") + tBytes().U32(0), name("Vienna") + tBytes().U32(pairs)});
  const auto country = [&](const std::string& text, int flags = 0, std::size_t list = 0) {
    return name(text) + name(text.substr(0, 2)) + name("") + tBytes().U32(flags, list);
  };
  const auto top = table({country("Austria", 2, cities), country("Belgium"), country("Netherlands"),
                          country("Netherlands Antilles", 1)});
  return file.replace(0, 4, tBytes().U32(top));
}
