// What extracts of OpenStreetMap have in them beside a tidy town.

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "graphics/display.h"
#include "make_map/shapes/plane.h"
#include "make_map/town/exit_order.h"
#include "make_map/town/osm_file.h"
#include "make_map/town/town_labels.h"
#include "make_map/unit_with_maps.h"
#include "map/search/roads/street_search.h"

namespace mapmaker {
namespace {

using tTags = std::map<std::string, std::string>;

/** Places count in ten-thousandths of a degree, from a spot far inland and south of the equator. */
double Latitude(tPoint at) { return -25 + at.y / 1e4; }
double Longitude(tPoint at) { return 135 + at.x / 1e4; }

/** Its streets reach from 0 to 100 both ways, and nearly all lie in the west. */
class tExtract {
 public:
  explicit tExtract(bool hasStreets = true) {
    if (!hasStreets) return;
    Way({{0, 100}, {5, 100}, {100, 100}}, {{"highway", "primary"}});
    for (int x = 0; x < 30; x += 3)
      Way({{x, 0}, {x, 5 + 3 * x}, {x, 90}}, {{"highway", "residential"}});
  }

  int Node(tPoint at, const tTags& tags = {}) {
    nodes << "<node id='" << ++id << "' lat='" << std::to_string(Latitude(at)) << "' lon='"
          << std::to_string(Longitude(at)) << "'>" << Xml(tags) << "</node>\n";
    return id;
  }
  int Way(const tPath& path, const tTags& tags = {}) {
    std::string refs;
    for (tPoint at : path) refs += "<nd ref='" + std::to_string(Node(at)) + "'/>";
    ways << "<way id='" << ++id << "'>" << refs << Xml(tags) << "</way>\n";
    return id;
  }
  /** Of its ways, `kBeyond` stands for one that is not in the file. */
  void Lake(const std::vector<int>& shores, const std::vector<int>& islands = {},
            tTags tags = {{"natural", "water"}}) {
    relations << "<relation id='" << ++id << "'>";
    for (int way : shores) relations << "<member type='way' ref='" << way << "' role='outer'/>";
    for (int way : islands) relations << "<member type='way' ref='" << way << "' role='inner'/>";
    tags["type"] = "multipolygon";
    relations << Xml(tags) << "</relation>\n";
  }
  static constexpr int kBeyond = 99999;

  /** What the file says that it holds all of. */
  void Bounds(const tBox& box) {
    bounds << "<bounds minlat='" << Latitude({0, box.y0}) << "' minlon='" << Longitude({box.x0, 0})
           << "' maxlat='" << Latitude({0, box.y1}) << "' maxlon='" << Longitude({box.x1, 0})
           << "'/>\n";
  }

  tTown Read(bool nodesLast = false) const {
    const std::string path = std::filesystem::absolute("extract.osm");
    const std::string first = nodesLast ? relations.str() + ways.str() : nodes.str();
    const std::string last = nodesLast ? nodes.str() : ways.str() + relations.str();
    std::ofstream(path) << "<osm>" << bounds.str() << first << last << "</osm>";
    const tTown town = ReadOsmTown(path);
    std::filesystem::remove(path);
    return town;
  }

 private:
  static std::string Xml(const tTags& tags) {
    std::string xml;
    for (const auto& [key, value] : tags) xml += "<tag k='" + key + "' v='" + value + "'/>";
    return xml;
  }

  std::ostringstream bounds, nodes, ways, relations;
  int id = 0;
};

bool ShowsWaterAt(tPoint at) {
  const auto pixels = bench::DrawMaps(bench::ViewOf(Projected(Latitude(at), Longitude(at)), 1));
  return pixels[pixels.size() / 2] == tDisplay::LogicalPixel(kColourMapFill16);
}

TEST(Extracts, ShowWaterWhereItIs) {
  const tTags water{{"natural", "water"}}, coast{{"natural", "coastline"}};
  const tPath islet = tBox{70, 40, 80, 60}.Ring();
  const struct {
    const char* what;
    std::function<void(tExtract&)> add;
    tPath wet, dry;
    bool hasStreets = true;
  } cases[] = {
      {"a dock over its river",
       [&](tExtract& e) {
         e.Way(tBox{50, 10, 90, 90}.Ring(), water), e.Way(islet, water);
       },
       {{60, 50}, {75, 50}},
       {{40, 50}}},
      {"a great lake",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, -9}, {50, 50}}), e.Way({{50, 109}, {50, 50}})},
                {e.Way(islet)});
       },
       {{60, 50}, {95, 5}},
       {{40, 50}, {75, 50}}},
      {"the same the other way round",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, 95}, {50, 5}})});
       },
       {{60, 50}},
       {{40, 50}}},
      {"a river with two banks",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, -9}, {50, 109}}), e.Way({{70, -9}, {70, 109}})});
       },
       {{60, 50}},
       {{40, 50}, {80, 50}}},
      {"only an island of a lake",
       [&](tExtract& e) { e.Lake({e.kBeyond}, {e.Way(islet)}); },
       {},
       {{75, 50}, {60, 50}}},
      {"a town on an island of a lake",
       [&](tExtract& e) {
         e.Lake({e.kBeyond}, {e.Way(tBox{-5, -5, 105, 105}.Ring())});
         e.Bounds({-50, -50, 150, 150});
       },
       {{-20, 50}, {120, 50}},
       {{60, 50}}},
      {"an island in a lake whose shore is tagged as water, too",
       [&](tExtract& e) {
         e.Lake({e.Way(tBox{50, 10, 90, 90}.Ring(), water)}, {e.Way(islet)});
       },
       {{60, 50}},
       {{75, 50}}},
      {"the same when only the shore is tagged",
       [&](tExtract& e) {
         e.Lake({e.Way(tBox{50, 10, 90, 90}.Ring(), water)}, {e.Way(islet)}, {});
       },
       {{60, 50}},
       {{75, 50}}},
      {"an island of which a shore is missing",
       [&](tExtract& e) {
         e.Lake({e.Way(tBox{50, 10, 90, 90}.Ring())},
                {e.kBeyond, e.Way({{80, 40}, {70, 40}, {70, 60}, {80, 60}})});
       },
       {{60, 50}},
       {{75, 50}}},
      {"a nature reserve round a lake, with a hole in it",
       [&](tExtract& e) {
         e.Lake({e.Way(tBox{50, 10, 90, 90}.Ring(), water)}, {e.Way(islet)},
                {{"leisure", "nature_reserve"}});
       },
       {{60, 50}, {75, 50}},
       {}},
      {"the island of a lake that is not there, beside one that is",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way(tBox{40, 10, 60, 90}.Ring())}, {e.Way(islet)});
       },
       {{50, 50}},
       {{75, 50}, {65, 50}}},
      {"a pond on an island of a lake",
       [&](tExtract& e) {
         e.Lake({e.Way(tBox{40, 5, 95, 95}.Ring()), e.Way(islet)},
                {e.Way(tBox{60, 20, 90, 80}.Ring())});
       },
       {{50, 50}, {75, 50}},
       {{65, 50}}},
      {"a bent canal that reaches a little way into its river",
       [&](tExtract& e) {
         e.Way(tBox{40, 0, 100, 50}.Ring(), water);
         e.Way({{50, 46}, {53, 46}, {53, 80}, {90, 80}, {90, 83}, {50, 83}, {50, 46}}, water);
       },
       {{51, 48}, {51, 60}},
       {{70, 70}}},
      {"a bent canal that leads right through a bent river",
       [&](tExtract& e) {
         e.Way({{0, 38}, {50, 58}, {100, 38}, {100, 42}, {50, 62}, {0, 42}, {0, 38}}, water);
         e.Way({{29, 0}, {32, 76}, {80, 98}, {80, 96}, {34, 74}, {31, 0}, {29, 0}}, water);
       },
       {{20, 48}, {31, 20}, {32, 53}},
       {{60, 80}}},
      {"a coast with a gap",
       [&](tExtract& e) {
         e.Way({{50, -9}, {40, 52}}, coast);
         e.Way({{42, 48}, {50, 109}}, coast);
       },
       {{80, 5}, {80, 90}},
       {{35, 20}, {35, 80}}},
      {"two pieces of a river, with its line",
       [&](tExtract& e) {
         e.Way(tBox{40, 10, 60, 90}.Ring(), water), e.Way(tBox{60, 10, 90, 90}.Ring(), water);
         e.Way({{45, 30}, {85, 30}}, {{"waterway", "river"}});
       },
       {{60, 50}, {50, 30}},
       {{35, 50}}},
      {"a shoal in a lake",
       [&](tExtract& e) {
         e.Way(tBox{40, 10, 90, 90}.Ring(), water), e.Way(islet, {{"natural", "shoal"}});
       },
       {{60, 50}},
       {{75, 50}}},
      {"four shoals that lie over each other",
       [&](tExtract& e) {
         e.Way(tBox{40, 10, 99, 90}.Ring(), water);
         for (const tBox& shoal :
              {tBox{60, 20, 90, 40}, {61, 30, 90, 50}, {62, 35, 90, 80}, {63, 38, 90, 80}})
           e.Way(shoal.Ring(), {{"natural", "shoal"}});
       },
       {{50, 50}},
       {{75, 25}, {75, 39}, {75, 60}}},
      {"a tidal flat that goes on beyond the extract",
       [&](tExtract& e) {
         e.Way({{50, -9}, {50, 109}}, coast);
         e.Lake({e.kBeyond, e.Way({{65, 109}, {65, -9}})}, {}, {{"wetland", "tidalflat"}});
         for (int y = 10; y < 70; y += 10) e.Way({{70, y}, {90, y}}, {{"highway", "service"}});
       },
       {{55, 50}},
       {{40, 50}, {80, 50}}},
      {"mangroves on both sides of the coast",
       [&](tExtract& e) {
         e.Way({{50, -9}, {50, 109}}, coast);
         e.Way(tBox{40, 20, 70, 80}.Ring(), {{"natural", "wetland"}, {"wetland", "mangrove"}});
       },
       {{60, 10}, {80, 50}},
       {{45, 50}, {60, 50}}},
      {"sand, rock, shingle and salt marsh on both sides of the coast",
       [&](tExtract& e) {
         e.Way({{50, -9}, {50, 109}}, coast);
         e.Way(tBox{40, 10, 70, 20}.Ring(), {{"natural", "sand"}});
         e.Way(tBox{40, 30, 70, 40}.Ring(), {{"natural", "bare_rock"}});
         e.Way(tBox{40, 50, 70, 60}.Ring(), {{"natural", "shingle"}});
         e.Way(tBox{40, 70, 70, 80}.Ring(), {{"natural", "wetland"}, {"wetland", "saltmarsh"}});
       },
       {{60, 25}, {60, 45}, {60, 65}, {80, 50}},
       {{45, 35}, {60, 15}, {60, 35}, {60, 55}, {60, 75}}},
      {"mangroves that go on beyond the extract",
       [&](tExtract& e) {
         e.Way({{50, -9}, {50, 109}}, coast);
         e.Lake({e.kBeyond, e.Way({{45, -9}, {45, 109}}), e.Way({{65, 109}, {65, -9}})}, {},
                {{"wetland", "mangrove"}});
       },
       {{80, 50}},
       {{40, 50}, {55, 50}}},
      {"a flat beside a wild coast",
       [&](tExtract& e) {
         e.Way({{80, 109}, {80, -9}}, coast);
         e.Lake({e.kBeyond, e.Way({{35, -9}, {30, 50}, {35, 109}})}, {}, {{"natural", "mud"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{20, 50}, {90, 50}},
       false},
      {"a reef round a cape, with little other land",
       [&](tExtract& e) {
         e.Way({{95, 109}, {95, -9}}, coast);
         e.Lake({e.kBeyond, e.Way({{110, 20}, {80, 20}, {80, 80}, {110, 80}})}, {},
                {{"natural", "reef"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{50, 50}, {85, 10}},
       {{85, 50}, {98, 50}},
       false},
      {"a coast whose only road leads over the flat before it",
       [&](tExtract& e) {
         e.Way({{30, -9}, {30, 109}}, coast);
         e.Way(tBox{30, 30, 60, 70}.Ring(), {{"natural", "mud"}});
         e.Way({{31, 50}, {45, 50}, {59, 50}}, {{"highway", "unclassified"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{80, 50}, {45, 20}},
       {{15, 50}, {45, 40}},
       false},
      {"a river that runs through the beach at its mouth",
       [&](tExtract& e) {
         e.Way({{50, -9}, {50, 109}}, coast);
         e.Way(tBox{20, 40, 50, 60}.Ring(), water);
         e.Way(tBox{40, 20, 50, 80}.Ring(), {{"natural", "beach"}});
       },
       {{30, 50}, {45, 50}},
       {{45, 30}}},
      {"a lake with an island that hardly reaches into the map",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, -9}, {50, 109}})},
                {e.Way({{90, 109}, {112, 89}, {112, 109}, {90, 109}})});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{40, 50}}},
      {"a wild lake with an island",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{-20, -9}, {50, 20}, {50, 80}, {-20, 109}})}, {e.Way(islet)});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{40, 50}, {75, 50}},
       false},
      {"the same with a winter trail over the ice",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{-20, -9}, {50, 20}, {50, 80}, {-20, 109}})}, {e.Way(islet)});
         e.Way({{55, 20}, {90, 20}}, {{"highway", "track"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{40, 50}, {75, 50}},
       false},
      {"a wild headland with a track on it",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{-20, -9}, {50, 20}, {50, 80}, {-20, 109}})});
         e.Way({{10, 40}, {20, 40}}, {{"highway", "track"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{80, 50}},
       {{20, 50}},
       false},
      {"one with a track on its shore, and a bridge",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, -9}, {50, 109}})});
         e.Way({{40, 10}, {40, 20}}, {{"highway", "track"}});
         e.Way({{50, 30}, {140, 30}}, {{"highway", "primary"}, {"bridge", "yes"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{40, 50}},
       false},
      {"one with nothing on its shore, which bends round it",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{120, -9}, {50, 20}, {50, 80}, {120, 109}})});
         e.Bounds({0, 0, 100, 100});
       },
       {{80, 50}},
       {{20, 50}},
       false},
      {"the narrows of a wild one",
       [&](tExtract& e) {
         const int west = e.Way({{30, -9}, {50, 50}, {30, 109}});
         e.Lake({e.kBeyond, west, e.Way({{90, -9}, {70, 50}, {90, 109}})});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{20, 50}, {90, 50}},
       false},
      {"one beside a road that leads far out of the extract",
       [&](tExtract& e) {
         e.Lake({e.kBeyond, e.Way({{50, -9}, {50, 109}})});
         e.Way({{20, 30}, {-900, 30}, {-990, 30}}, {{"highway", "primary"}});
         e.Bounds({0, 0, 100, 100});
       },
       {{60, 50}},
       {{40, 50}},
       false},
  };
  for (const auto& c : cases) {
    tExtract extract(c.hasStreets);
    c.add(extract);
    bench::WithMap(TownMap(extract.Read()), [&](const tAT5Library&, tAT5Reader&) {
      for (tPoint at : c.wet) EXPECT_TRUE(ShowsWaterAt(at)) << c.what;
      for (tPoint at : c.dry) EXPECT_FALSE(ShowsWaterAt(at)) << c.what;
    });
  }
}

TEST(Extracts, TheFarEndOfAFerryLineIsNoPartOfTheTown) {
  tExtract extract;
  extract.Node({200, 50}, {{"man_made", "lighthouse"}, {"name", "Outer Light"}});
  extract.Node({60000, 50}, {{"amenity", "ferry_terminal"}, {"name", "Abroad"}});
  const tTown town = extract.Read();
  EXPECT_THAT(town.points, testing::ElementsAre(testing::Field(&tTownPoint::name, "Outer Light")));
  EXPECT_NEAR(town.box.Width(), 2220, 20);
}

TEST(Extracts, TheTownEndsWhereItsFileSaysOrWithItsPiers) {
  const struct {
    tBox bounds;
    int east;  // where the map ends
    bool hasIslet = false, hasCanal = false;
  } cases[] = {{{}, 150},
               {{}, 300, false, true},
               {{-20, -20, 120, 120}, 120},
               {{-90000, -90000, 90000, 90000}, 447},  // as far as there may be more than streets
               {{-20, -20, 2000, 120}, 2000, true},
               {{500, 500, 600, 600}, 150}};
  for (const auto& c : cases) {
    tExtract extract;
    extract.Way({{100, 50}, {150, 50}}, {{"man_made", "breakwater"}});
    extract.Way({{100, 40}, {250, 40}}, {{"highway", "primary"}, {"bridge", "yes"}});
    if (c.hasCanal) extract.Way({{100, 60}, {300, 60}}, {{"waterway", "canal"}});
    if (c.hasIslet) extract.Way(tBox{1500, 50, 1510, 60}.Ring(), {{"natural", "coastline"}});
    if (!c.bounds.IsEmpty()) extract.Bounds(c.bounds);
    const int32_t east = Projected(-25, Longitude({c.east, 0})).x;
    EXPECT_NEAR(extract.Read().box.x1, east, 20) << c.bounds.x1;
  }
}

TEST(Extracts, MayBeFetchedInPiecesThatTouch) {
  const struct {
    std::vector<tBox> pieces;
    bool touch;
  } cases[] = {{{{-20, -20, 40, 50}, {40, 60, 99, 120}, {20, 50, 99, 60}}, true},
               {{{-20, -20, 40, 50}, {50, 60, 99, 120}}, false}};
  for (const auto& c : cases) {
    tExtract extract;
    for (const tBox& piece : c.pieces) extract.Bounds(piece);
    if (c.touch) {
      EXPECT_NEAR(extract.Read().box.x1, Projected(-25, Longitude({99, 0})).x, 20);
    } else {
      EXPECT_THROW(extract.Read(), std::runtime_error);
    }
  }
}

TEST(Extracts, MayTellWaysBeforeTheirNodes) {
  tExtract extract;
  extract.Lake({extract.Way(tBox{50, 10, 90, 90}.Ring())},
               {extract.Way(tBox{70, 40, 80, 60}.Ring())});
  EXPECT_EQ(MapFile(TownMap(extract.Read(true))), MapFile(TownMap(extract.Read())));
}

TEST(Extracts, WhatStandsInTheWaterIsDrawn) {
  const struct {
    tTags tags;
    std::vector<std::string_view> kinds;
  } cases[] = {{{{"man_made", "pier"}, {"highway", "footway"}}, {"path", "pier"}},
               {{{"man_made", "groyne"}}, {"pier"}},
               {{{"waterway", "weir"}}, {"pier"}},
               {{{"waterway", "stream"}}, {"stream"}},
               {{{"waterway", "stream"}, {"tunnel", "culvert"}}, {}},
               {{{"waterway", "canal"}, {"tunnel", "yes"}, {"boat", "yes"}}, {"stream"}}};
  const size_t streets = tExtract().Read().ways.size();
  for (const auto& c : cases) {
    tExtract extract;
    extract.Way({{50, 50}, {60, 50}}, c.tags);
    std::vector<std::string_view> kinds;
    for (const tWay& way : extract.Read().ways) kinds.push_back(way.kind->word);
    kinds.erase(kinds.begin(), kinds.begin() + streets);
    EXPECT_EQ(kinds, c.kinds);
  }
  const std::pair<tTags, std::string_view> areas[] = {
      {{{"natural", "wetland"}, {"wetland", "tidalflat"}}, "shallows"},
      {{{"natural", "sand"}, {"tidal", "yes"}}, "shallows"},
      {{{"natural", "sand"}}, "sand"}};
  for (const auto& [tags, kind] : areas) {
    tExtract extract;
    extract.Way(tBox{50, 50, 60, 60}.Ring(), tags);
    EXPECT_EQ(extract.Read().areas.at(0).kind->word, kind);
  }
}

TEST(Extracts, AnIslandIsNoPartOfTheReefRoundIt) {
  tExtract extract(false);
  extract.Bounds({0, 0, 100, 100});
  extract.Way(tBox{50, 50, 80, 80}.Ring(), {{"natural", "reef"}});
  extract.Way({{60, 60}, {70, 60}, {70, 70}, {60, 70}, {60, 60}}, {{"natural", "coastline"}});
  extract.Way({{75, 45}, {85, 45}, {85, 70}, {75, 70}, {75, 45}}, {{"natural", "coastline"}});
  const int islet =
      extract.Way({{20, 20}, {30, 25}, {25, 30}, {20, 20}}, {{"natural", "coastline"}});
  extract.Lake({extract.Way(tBox{10, 10, 40, 40}.Ring())}, {islet}, {{"natural", "reef"}});
  const int shoal = extract.Way(tBox{20, 60, 30, 70}.Ring(), {{"natural", "shoal"}});
  extract.Lake({extract.Way(tBox{10, 50, 40, 80}.Ring())}, {shoal});
  // A flat goes on into an island's river.
  extract.Way({{60, 10}, {90, 10}, {90, 40}, {60, 40}, {60, 10}}, {{"natural", "coastline"}});
  extract.Way(tBox{75, 20, 90, 30}.Ring(), {{"natural", "water"}});
  extract.Way(tBox{80, 22, 95, 28}.Ring(), {{"natural", "wetland"}, {"wetland", "tidalflat"}});
  // The flat round its islet is what the lake leaves out, but for a sliver.
  extract.Lake({extract.Way(tBox{55, 12, 73, 38}.Ring())},
               {extract.Way(tBox{65, 18, 70, 32}.Ring())});
  extract.Way(tBox{64, 18, 70, 32}.Ring(), {{"natural", "mud"}});
  // An island and its reef go on beyond the map.
  extract.Way({{90, 84}, {110, 84}, {110, 94}, {90, 94}, {90, 84}}, {{"natural", "coastline"}});
  extract.Way(tBox{85, 80, 115, 98}.Ring(), {{"natural", "reef"}});
  const tTown town = extract.Read();
  const auto isShallow = [&](tPoint at) {
    return std::ranges::any_of(town.areas, [&](const tTownArea& area) {
      return area.kind->word == "shallows" &&
             Fills(area.rings, Projected(Latitude(at), Longitude(at)));
    });
  };
  for (tPoint at : {tPoint{55, 55}, {73, 60}, {35, 35}, {85, 25}, {93, 25}, {67, 25}, {87, 90}}) {
    EXPECT_TRUE(isShallow(at)) << at.x;
  }
  EXPECT_FALSE(isShallow({65, 65}));
  for (int x : {77, 83}) EXPECT_FALSE(isShallow({x, 60})) << "it lies across the reef's edge";
  EXPECT_FALSE(isShallow({25, 26})) << "it was cut out before";
  EXPECT_TRUE(isShallow({25, 65})) << "the lake leaves the shoal out";
  EXPECT_FALSE(isShallow({95, 90})) << "it goes on beyond the map";
}

TEST(Extracts, ALakeHasItsNameWhereItIsWidestAndARiverAlongItsLine) {
  tExtract extract;
  const tTags lake{{"natural", "water"}, {"name", "Long Lake"}};
  extract.Way(
      {{10, 50}, {60, 50}, {60, 20}, {90, 20}, {90, 80}, {60, 80}, {60, 55}, {10, 55}, {10, 50}},
      lake);
  const tTags river{{"natural", "water"}, {"name", "River"}};
  extract.Way(tBox{10, 5, 90, 10}.Ring(), river);
  extract.Way({{10, 7}, {90, 7}}, {{"waterway", "river"}, {"name", "River"}});
  extract.Node({60, 30}, {{"leisure", "slipway"}});
  const tTown town = extract.Read();
  ASSERT_EQ(town.points.size(), 2);
  EXPECT_EQ(town.points[0].name, "Boat Ramp");
  EXPECT_EQ(town.points[1].name, "Long Lake");
  EXPECT_NEAR(town.points[1].at.x, Projected(-25, Longitude({75, 0})).x, 20);
}

TEST(Extracts, StreetsMeetOnceAtARoundabout) {
  // That of a street's own name is a part of it.
  for (const char* ring : {"", "Ring", "Long Street"}) {
    tExtract extract;
    const auto add = [&](const tPath& path, const char* name) {
      extract.Way(path, {{"highway", "residential"},
                         {"junction", path.front() == path.back() ? "roundabout" : ""},
                         {"name", name}});
    };
    add({{58, 50}, {60, 52}, {62, 50}, {60, 48}, {58, 50}}, ring);
    add({{40, 50}, {58, 50}}, "Long Street");
    add({{62, 50}, {80, 50}}, "Long Street");
    add({{60, 52}, {60, 80}}, "Short Street");
    bench::WithMap(TownMap(extract.Read()), [&](const tAT5Library&, tAT5Reader&) {
      EXPECT_EQ(SearchIntersections("Long Street", "Short Street", {}, {}).size(), 1) << ring;
    });
  }
}

TEST(Extracts, AddressesUseTheNamesThatTheUnitCanShow) {
  tExtract extract;
  extract.Node({50, 50}, {{"place", "city"}, {"name", "Πειραιάς"}, {"name:en", "Piraeus"}});
  extract.Way({{40, 0}, {40, 90}}, {{"highway", "road"}, {"name", "Ακτή"}, {"name:en", "Akti"}});
  extract.Node({41, 50}, {{"shop", "boat"},
                          {"name", "Ħal Għaxaq Ġdid"},
                          {"addr:city", "Πειραιάς"},
                          {"addr:street", "Ακτή"},
                          {"addr:housenumber", "7"}});
  const tTown town = extract.Read();
  EXPECT_EQ(town.name, "Piraeus");
  EXPECT_EQ(town.houses.at(0).street, "Akti");
  EXPECT_EQ(town.points.at(0).address, "7 Akti");
}

TEST(Extracts, StreetsLieInTheNearestTownAndTheMapIsCalledAfterTheLargest) {
  tExtract extract;
  extract.Node({95, 95}, {{"place", "village"}, {"name", "Outer"}, {"population", "900"}});
  extract.Node({5, 5}, {{"place", "town"}, {"name", "Middle"}});
  extract.Way({{1, 1}, {9, 9}}, {{"highway", "residential"}, {"name", "Main"}});
  for (int number = 1; number < 9; ++number) {
    extract.Node({90, 90 + number}, {{"addr:city", "Outer"},
                                     {"addr:country", "BE"},
                                     {"addr:street", "Far"},
                                     {"addr:housenumber", std::to_string(number)}});
  }
  const tTown town = extract.Read();
  EXPECT_EQ(town.name, "Middle");
  const tPoint main = Projected(Latitude({2, 2}), Longitude({2, 2}));
  EXPECT_EQ(*town.PlaceAt(main), (tPlace{"Middle", "", "", "Belgium"}));
  EXPECT_EQ(town.houses.at(0).place, (tPlace{"Outer", "", "", "Belgium"}));
}

TEST(Exits, ComeByTheirNumbersOrAlongTheRoadWhicheverIsShorter) {
  const tPaths bend{{{0, 0}, {1000, 0}}, {{1000, 0}, {1000, 1000}, {0, 1000}}};
  const tPaths pieces{{{0, 0}, {1000, 0}}, {{1000, 900}, {0, 900}}};
  const tPath places{{100, 1000}, {1000, 400}, {800, 0}, {500, 1000}};
  const struct {
    tPaths highway;
    std::vector<std::string> numbers, sorted;
  } cases[] = {{bend, {"10", "9B", "9A", "2"}, {"9A", "9B", "2", "10"}},
               {bend, {"", "7", "x", "y"}, {"x", "7", "y", ""}},
               {pieces, {"10", "9B", "9A", "9C"}, {"10", "9C", "9B", "9A"}}};
  for (const auto& c : cases) {
    std::vector<tTownExit> exits;
    for (size_t i = 0; i < places.size(); ++i) exits.push_back({c.numbers[i], "", places[i]});
    std::vector<tPlacedExit> placed;
    for (const tTownExit& exit : exits) placed.push_back({&exit});
    PutInOrder(placed, c.highway);
    std::vector<std::string> sorted;
    for (const tPlacedExit& one : placed) sorted.push_back(one.exit->number);
    EXPECT_EQ(sorted, c.sorted);
  }
}

TEST(Exits, OfAHighwayLieInARowAcrossItsMaps) {
  std::vector<int> orders;
  for (const tPath& exits : {tPath{{20, 9}, {25, 9}, {90, 9}}, {{500, 9}, {600, 9}}}) {
    tExtract extract;
    extract.Way({{0, 9}, {100, 9}, {700, 9}}, {{"highway", "motorway"}, {"ref", "A 1"}});
    for (int number = 9; tPoint at : exits)
      extract.Node(at, {{"highway", "motorway_junction"}, {"ref", std::to_string(number--)}});
    tMap map;
    for (const tLabel& label : TownLabels(extract.Read(), map))
      if (label.point.exit->order > 0) orders.push_back(label.point.exit->order);
  }
  EXPECT_EQ(orders.size(), 5u);
  EXPECT_EQ(std::ranges::adjacent_find(orders, std::greater_equal()), orders.end());
}

TEST(Exits, BothSidesOfAHighwayAreOne) {
  const tTownExit exits[] = {{"5", "", {0, 0}},          {"5", "North", {300, 30}},
                             {"", "Harbour", {900, 0}},  {"", "Harbour", {1300, 30}},
                             {"", "Airport", {1400, 0}}, {"5", "Far", {9000, 0}}};
  std::vector<tPlacedExit> placed;
  for (const tTownExit& exit : exits) placed.push_back({&exit});
  JoinSides(placed);
  std::vector<std::string> leadTo;
  for (const tPlacedExit& one : placed) leadTo.push_back(one.exit->leadsTo);
  EXPECT_THAT(leadTo, testing::ElementsAre("North", "Harbour", "Airport", "Far"));
}

TEST(Exits, LeadWhereTheirRampsSayToAllThatTravellersNeed) {
  tExtract extract;
  extract.Way({{0, 9}, {200, 9}}, {{"highway", "motorway"}, {"ref", "A 1"}});
  for (const tPoint ramp : {tPoint{10, 9}, tPoint{90, 9}}) {
    extract.Node(ramp, {{"highway", "motorway_junction"}});
    extract.Way(
        {ramp, {50, 12}},
        {{"highway", "motorway_link"}, {"destination", "Mill;Quay"}, {"destination:ref", "B 2"}});
  }
  for (int x = 10; x < 20; ++x) extract.Node({x, 12}, {{"amenity", "cafe"}, {"name", "Cafe"}});
  extract.Node({95, 15}, {{"amenity", "fuel"}, {"brand", "Gas"}});
  extract.Node({94, 14}, {{"waterway", "fuel"}});
  extract.Node({96, 5}, {{"tourism", "caravan_site"}, {"name", "Field"}});
  tMap map;
  std::vector<std::string> services;
  for (const tLabel& label : TownLabels(extract.Read(), map)) {
    if (label.point.exit->order == 0) continue;
    EXPECT_EQ(label.point.name, "Exit B 2, Mill, Quay");
    for (const tExitService& service : label.point.exit->services)
      services.push_back(service.name + service.side);
  }
  EXPECT_THAT(services,
              testing::UnorderedElementsAre("CafeN", "CafeN", "CafeN", "CafeN", "GasN", "FieldS"));
}

}  // namespace
}  // namespace mapmaker
