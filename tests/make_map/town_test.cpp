#include <gmock/gmock.h>

#include <filesystem>

#include "graphics/display.h"
#include "make_map/shapes/plane.h"
#include "make_map/town/osm_file.h"
#include "make_map/unit_with_maps.h"
#include "make_map/writer/text.h"
#include "map/database/map_database.h"
#include "map/database/search/house_numbers.h"
#include "map/database/search/object_search.h"

namespace mapmaker {
namespace {

constexpr const char* kIsland = "Practice Island";

tPoint OnIsland(int eastMetres, int northMetres) {
  const tPoint centre = Projected(41.38, -71.33);
  const double stretch = StretchAt(centre);
  return {centre.x + int(eastMetres * stretch), centre.y + int(northMetres * stretch)};
}

TEST(PracticeIsland, TheCursorNamesWhatIsDrawnThere) {
  const struct {
    int east, north;
    const char* name;
  } cases[] = {{-600, -379, "Island Highway"},
               {-640, -660, "Mirror Pond"},
               {1110, 245, "Lookout Hill"},
               {0, -380, "Exit 2"},
               {-393, 202, "5 Main Street"},
               {-393, 198, "6 Main Street"},
               {2400, 900, ""}};
  bench::WithMap(kIsland, [&](const tAT5Library&, tAT5Reader&) {
    for (const auto& c : cases) EXPECT_EQ(bench::NameAt(OnIsland(c.east, c.north)), c.name);
  });
}

TEST(PracticeIsland, LeavesNoHoleInTheWorldAndMayBeSeenFromClose) {
  bench::WithMap(kIsland, [](const tAT5Library&, tAT5Reader&) {
    for (double scale : {12, 60, 200}) {
      const auto pixels = bench::DrawMaps(bench::ViewOf(OnIsland(0, 0), scale));
      EXPECT_EQ(pixels.back(), tDisplay::LogicalPixel(kColourMapFill16)) << scale;
      EXPECT_FALSE(MapDatabase().Slot(bench::kMapWindow).isOverZoomed) << scale;
    }
    bench::DrawMaps(bench::ViewOf(OnIsland(0, 5000), 12));
    EXPECT_TRUE(MapDatabase().Slot(bench::kMapWindow).isOverZoomed);
  });
}

TEST(PracticeIsland, TheNearestHighwayIsFoundFromAStreet) {
  bench::WithMap(kIsland, [](const tAT5Library& library, tAT5Reader& in) {
    const tPoint inTown = OnIsland(0, 200);
    const auto line = FindNearestLine({inTown.y, inTown.x}, 240000);
    ASSERT_TRUE(line && line->streets.size() == 1);
    EXPECT_EQ(library.ComposeRoadName(in, line->streets[0]).ToUtf8(), "SH 1");
    ASSERT_TRUE(library.highways.Seek(in, 0));
    EXPECT_EQ(in.Packed(), line->streets[0]);
  });
}

/** The pieces of all streets, as the street index leads to them. */
auto ListedStreets(const tAT5Library& library, tAT5Reader& in) {
  std::map<std::u16string, std::vector<tAT5VertexBlock>> streets;
  for (int number = 1; library.streets.Seek(in, number); ++number) {
    auto& pieces = streets[SortKey(ReadStreetName(in).name.ToUtf8())];
    for (const tAT5NameReference& piece : ReadNameReferences(in)) {
      const auto road = library.ReadFeatureAt<tAT5RoadFeature>(in, piece.feature, piece.offset);
      pieces.push_back(road.value().vertices);
    }
  }
  return streets;
}

/** From a house to the nearest stretch of its street that holds its number. */
double MetresToItsNumber(const tHouse& house, const std::vector<tAT5VertexBlock>& pieces,
                         double& metresToItsStreet) {
  double least = metresToItsStreet = 1e9;
  for (const tAT5VertexBlock& piece : pieces) {
    const tPath path = bench::PathOf(piece);
    const auto metresTo = [&](const tPath& part) {
      return Nearest(part, house.at).distance / StretchAt(house.at);
    };
    metresToItsStreet = std::min(metresToItsStreet, metresTo(path));
    tAddressRange range;
    for (const tAT5AddressInstruction& run : piece.addresses) {
      range.Step(run);
      for (const tAddressRange::tSide& side : {range.left, range.right}) {
        if ((house.number - side.start) * (side.start + side.step - house.number) < 0) continue;
        least = std::min(least, metresTo({path[run.vertex], path[run.vertex + 1]}));
      }
    }
  }
  return least;
}

TEST(RealTowns, HaveAllTheirStreetsHousesAndExits) {
  const struct {
    const char *file, *name;
    size_t streets, houses;
    int exits;
  } cases[] = {{"baltimore", "Baltimore", 560, 1200, 13}, {"helsinki", "Helsinki", 80, 1300, 0}};
  for (const auto& c : cases) {
    const std::string path = SHARED_DATA "/towns/" + std::string(c.file) + ".osm.pbf";
    if (!std::filesystem::exists(path)) GTEST_SKIP() << "no real towns here";
    const tTown town = ReadOsmTown(path);
    EXPECT_EQ(town.name, c.name);
    bench::WithMap(TownMap(town), [&](const tAT5Library& library, tAT5Reader& in) {
      auto streets = ListedStreets(library, in);
      EXPECT_GE(streets.size(), c.streets);
      size_t found = 0;
      for (const tHouse& house : town.houses) {
        double toStreet = 0;
        const double toNumber = MetresToItsNumber(house, streets[SortKey(house.street)], toStreet);
        if (toStreet > 290) continue;
        ++found;
        EXPECT_NEAR(toNumber, toStreet, 2) << house.number << ' ' << house.street;
      }
      EXPECT_GE(found, c.houses);
      int exits = 0;
      for (int i = 0; library.highways.Seek(in, i); ++i) {
        in.Packed();
        exits += in.Packed();
      }
      EXPECT_EQ(exits, c.exits);
    });
  }
}

TEST(RealTowns, AFileThatIsNoneIsRefused) {
  EXPECT_THROW(ReadOsmTown("/nowhere/town.osm.pbf"), std::exception);
  EXPECT_THROW(TownMap({}), std::exception);
}

}  // namespace
}  // namespace mapmaker
