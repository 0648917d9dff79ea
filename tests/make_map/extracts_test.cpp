// What extracts of OpenStreetMap have in them beside a tidy town.

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "graphics/display.h"
#include "make_map/shapes/plane.h"
#include "make_map/town/exit_order.h"
#include "make_map/town/osm_file.h"
#include "make_map/unit_with_maps.h"

namespace mapmaker {
namespace {

using tTags = std::map<std::string, std::string>;

/** Places count in ten-thousandths of a degree, from a spot far inland and south of the equator. */
double Latitude(tPoint at) { return -25 + at.y / 1e4; }
double Longitude(tPoint at) { return 135 + at.x / 1e4; }

/** Its streets reach from 0 to 100 both ways, and nearly all lie in the west. */
class tExtract {
 public:
  tExtract() {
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
  /** Of which another shore is not in the file. */
  void CutLake(const tPaths& shores, const std::string& role = "outer") {
    relations << "<relation id='" << ++id << "'><member type='way' ref='9999' role='outer'/>";
    for (const tPath& shore : shores) {
      relations << "<member type='way' ref='" << Way(shore) << "' role='" << role << "'/>";
    }
    relations << Xml({{"type", "multipolygon"}, {"natural", "water"}}) << "</relation>\n";
  }

  tTown Read() const {
    const std::string path = std::filesystem::absolute("extract.osm");
    std::ofstream(path) << "<osm>" << nodes.str() << ways.str() << relations.str() << "</osm>";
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

  std::ostringstream nodes, ways, relations;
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
  } cases[] = {
      {"a dock over its river",
       [&](tExtract& e) {
         e.Way(tBox{50, 10, 90, 90}.Ring(), water), e.Way(islet, water);
       },
       {{60, 50}, {75, 50}},
       {{40, 50}}},
      {"a great lake",
       [&](tExtract& e) {
         e.CutLake({{{50, -9}, {50, 50}}, {{50, 109}, {50, 50}}, islet});
       },
       {{60, 50}, {95, 5}},
       {{40, 50}, {75, 50}}},
      {"the same the other way round",
       [&](tExtract& e) {
         e.CutLake({{{50, 95}, {50, 5}}});
       },
       {{60, 50}},
       {{40, 50}}},
      {"a river with two banks",
       [&](tExtract& e) {
         e.CutLake({{{50, -9}, {50, 109}}, {{70, -9}, {70, 109}}});
       },
       {{60, 50}},
       {{40, 50}, {80, 50}}},
      {"only an island of a lake",
       [&](tExtract& e) { e.CutLake({islet}, "inner"); },
       {},
       {{75, 50}}},
      {"a coast with a gap",
       [&](tExtract& e) {
         e.Way({{50, -9}, {40, 52}}, coast);
         e.Way({{42, 48}, {50, 109}}, coast);
       },
       {{80, 5}, {80, 90}},
       {{35, 20}, {35, 80}}},
  };
  for (const auto& c : cases) {
    tExtract extract;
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

TEST(Exits, ComeByTheirNumbersElseAlongTheRoad) {
  const tPaths bend{{{0, 0}, {1000, 0}}, {{1000, 0}, {1000, 1000}, {0, 1000}}};
  const tPath places{{100, 1000}, {1000, 400}, {800, 0}, {500, 1000}};
  const struct {
    std::vector<std::string> numbers, sorted;
  } cases[] = {{{"10", "9B", "9A", "2"}, {"2", "9A", "9B", "10"}},
               {{"", "7", "x", "y"}, {"x", "7", "y", ""}}};
  for (const auto& c : cases) {
    std::vector<tTownExit> exits;
    for (size_t i = 0; i < places.size(); ++i) exits.push_back({c.numbers[i], "", places[i]});
    std::vector<tPlacedExit> placed;
    for (const tTownExit& exit : exits) placed.push_back({&exit});
    PutInOrder(placed, bend);
    std::vector<std::string> sorted;
    for (const tPlacedExit& one : placed) sorted.push_back(one.exit->number);
    EXPECT_EQ(sorted, c.sorted);
  }
}

}  // namespace
}  // namespace mapmaker
