#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>

#include "graphics/display.h"
#include "make_map/shapes/plane.h"
#include "make_map/unit_with_maps.h"
#include "make_map/writer/tile_coding.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/search/house_numbers.h"

namespace mapmaker {
namespace {

using bench::PathOf;
using testing::ElementsAre;

constexpr tPoint kHere{1000000, 2000000};
const tPlace kHome{"Åbo", "County", "State", "Land", "20100"};

tPoint At(int east, int north) { return {kHere.x + east, kHere.y + north}; }

struct tTestMap : tMap {
  explicit tTestMap(int formatVersion = 10) : tMap{.name = "Test", .version = formatVersion} {
    sections.push_back(OneBlockSection(BoxOf({kHere}).Widened(500)));
  }
  int Add(tDefinition definition, std::vector<tRecord> records) {
    definition.layer = 600;
    const int index = Define(std::move(definition));
    sections[0].grid.blocks[0].records[index] = std::move(records);
    return index;
  }
};

std::string Texts(const tAT5Library& library, tAT5Reader& in, const std::vector<int32_t>& ids) {
  std::string text;
  for (int id : ids) text += library.strings.TextAt(in, id).ToUtf8() + "/";
  return text;
}

class Version : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(ReadBack, Version, testing::Range(2, 11));

TEST_P(Version, LeadsTheSearchesToItsRecords) {
  const std::string tooLongForAList = "Zweibrücken an der Schwarzbachmündung";
  tTestMap map(GetParam());
  const int towns = map.Add({.group = "Cities",
                             .layerName = "Towns",
                             .searchFlags = kOffered,
                             .showFlags = kLayerStartsHidden,
                             .fields = kPointName | kPointVertex | kPointPlace},
                            {tPointRecord{.name = tooLongForAList, .at = {At(1, 2)}},
                             tPointRecord{.name = "Москва", .at = {At(3, 4)}},
                             tPointRecord{.name = "Łódź", .at = {At(5, 6)}},
                             tPointRecord{.name = "Åbo", .at = {At(7, 8)}, .place = kHome}});
  map.Add({.type = tType::Road, .fields = kRoadName | kRoadVertices | kRoadPlace},
          {tRoadRecord{"Ring", {At(0, 0), At(9, 9)}, 0, kHome},
           tRoadRecord{"alley", {At(0, 0), At(0, 9)}},
           tRoadRecord{"Ring", {At(9, 9), At(400, -300)}, 0, kHome}});
  map.Add(
      {.fields = kPointVertex | kPointHighway | kPointExit},
      {tPointRecord{.at = {At(9, 9)}, .exit = tExit{.highway = "Ring", .number = "2", .order = 2}},
       tPointRecord{.at = {At(0, 0)},
                    .exit = tExit{.highway = "Ring", .number = "1", .order = 1}}});
  map.notices = {{1, "Mind the gap"}};

  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    EXPECT_EQ(library.version, GetParam());
    EXPECT_EQ(library.FindDefinition(towns)->show, GetParam() >= 6 ? kLayerStartsHidden : 0);
    EXPECT_EQ(MapDatabase().Catalogue().ReadNotices().IsEmpty(), GetParam() < 6);

    ASSERT_EQ(library.categories.size(), 2u);
    EXPECT_EQ(library.categories[0].secondName.ToUtf8(), "Towns");
    for (const tAT5SearchCategory& category : library.categories) {
      std::vector<std::string> names;
      for (int i = 0; i < category.count; ++i) {
        names.push_back(library.ReadCategoryName(in, category, i).ToUtf8());
      }
      EXPECT_THAT(names, ElementsAre("Åbo", "Łódź", tooLongForAList, "Москва"));
    }
    const tAT5CategoryEntry first = library.ReadEntry(in, library.categories[0], 0);
    const auto town = library.ReadFeatureAt<tAT5PointFeature>(in, first.feature, first.offset);
    ASSERT_TRUE(town);
    EXPECT_THAT(PathOf(town->vertices), ElementsAre(At(7, 8)));
    EXPECT_EQ(library.ReadRoadPlace(in, town->place).county.ToUtf8(), kHome.county);
    EXPECT_EQ(library.ReadRoadPlace(in, town->place).postalCode.ToUtf8(), kHome.postalCode);

    ASSERT_EQ(library.streets.count, 3);
    ASSERT_TRUE(library.streets.Seek(in, 2));
    EXPECT_EQ(ReadStreetName(in).name.ToUtf8(), "Ring");
    const auto pieces = ReadNameReferences(in);
    ASSERT_EQ(pieces.size(), 2u);
    const auto road =
        library.ReadFeatureAt<tAT5RoadFeature>(in, pieces[1].feature, pieces[1].offset);
    ASSERT_TRUE(road);
    EXPECT_THAT(PathOf(road->vertices), ElementsAre(At(9, 9), At(400, -300)));
    EXPECT_EQ(library.localities.count, 1);
    if (GetParam() >= 8) {
      in.SeekTo(library.localities.pool + pieces[1].leftLocality);
      EXPECT_EQ(ReadIndexRecord(in).city.ToUtf8(), kHome.city);
    }

    ASSERT_EQ(library.highways.Seek(in, 0), GetParam() >= 3);
    if (GetParam() < 3) return;
    EXPECT_EQ(in.Packed(), 2);  // its street number
    EXPECT_EQ(in.Packed(), 2);  // its exits
    const tAT5ExitReference listed = ReadExitReference(in);
    const auto exit = library.ReadFeatureAt<tAT5PointFeature>(in, listed.feature, listed.offset);
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->exit.name.ToUtf8(), "1");
    EXPECT_EQ(exit->street, 2);
  });
}

TEST(ReadBack, PointsWithAllTheirFields) {
  const tPointRecord point{
      .name = "Old Mill",
      .at = {At(0, 0), At(-128, 127), At(300, -400)},
      .priority = 200,
      .angleDegrees = -45,
      .heightMetres = 12.5,
      .symbol = 3,
      .station = 70000,
      .secondName = "Die Mühle",
      .addressLine = std::string(300, 'a'),
      .phoneLine = "+358 9",
      .numbers = tNumbers{"Rear", 4015550199, "Mill Lane", 12, "B"},
      .exit = tExit{"I-5", "12B", "Mill", 31, 9, {{"Al's", 'W', "Fuel", {"a", "b"}, 2}}}};
  tTestMap map;
  const int full = map.Add(
      {.fields = kPointSymbol | kPointVertices | kPointNumbers | kPointExit | kPointNameIds |
                 kPointSecondNameIds | kPointCurrentStation | kPointAddressLine | kPointPhoneLine,
       .vertexFields = kVertexPosition | kVertexHeight | kVertexAngle | kVertexPriority},
      {point, point});
  const int plain = map.Add({.fields = kPointVertex | kPointNameId}, {point});

  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    const auto one = bench::FeaturesOf<tAT5PointFeature>(library, in, plain);
    ASSERT_EQ(one.size(), 1u);
    EXPECT_EQ(Texts(library, in, one[0].nameIds), "Old Mill/");
    const auto two = bench::FeaturesOf<tAT5PointFeature>(library, in, full);
    ASSERT_EQ(two.size(), 2u);
    const tAT5PointFeature& read = two[1];
    EXPECT_EQ(PathOf(read.vertices), point.at);
    EXPECT_EQ(read.vertices.Value(2), 12.5);
    EXPECT_EQ(read.vertices.Angle(2), -45);
    EXPECT_THAT(read.vertices.priorities, ElementsAre(200, 200, 200));
    EXPECT_EQ(read.symbol, 3 | tAT5Record::kOwnSymbol);
    EXPECT_EQ(read.currentStation, point.station);
    EXPECT_EQ(Texts(library, in, read.nameIds), "Old/Mill/");
    EXPECT_EQ(Texts(library, in, read.otherNameIds), "Die/Mühle/");
    EXPECT_EQ(read.addressText.ToUtf8(), point.addressLine);
    EXPECT_EQ(read.phoneText.ToUtf8(), point.phoneLine);
    const tAT5Contact& contact = read.contact;
    EXPECT_EQ(Texts(library, in, {contact.lineId, contact.beforeNumberId, contact.afterNumberId}),
              "Rear/Mill Lane/B/");
    EXPECT_EQ(contact.phone, point.numbers->phone);
    EXPECT_EQ(contact.houseNumber, 12);
    EXPECT_EQ(read.exit.leadsTo.ToUtf8(), "Mill");
    EXPECT_EQ(read.exit.mile, 31);
    EXPECT_EQ(read.exit.order, 9);
    ASSERT_EQ(read.exit.services.size(), 1u);
    const tAT5ExitService& service = read.exit.services[0];
    EXPECT_EQ(service.direction, 'W');
    EXPECT_EQ(Texts(library, in, {service.nameIds.at(0), service.kindId}), "Al's/Fuel/");
    EXPECT_EQ(Texts(library, in, service.amenityIds), "a/b/");
  });
}

TEST(ReadBack, RoadsInBothCodings) {
  const tRoadRecord road{.name = "High Road",
                         .path = {At(0, 0), At(7, -7), At(7, -7), At(-1, -15), At(300, 1)},
                         .heightMetres = -3.25,
                         .placeOnTheRight = kHome};
  constexpr uint32_t kAll = kRoadStreet | kRoadStreets | kRoadHeight | kRoadPlaces | kRoadNameIds;
  tTestMap map;
  const int sign = map.Define({.fields = kPointName | kPointVertex});
  const int definitions[] = {
      map.Add({.type = tType::Road, .fields = kAll | kRoadVertices}, {road, road}),
      map.Add({.type = tType::Road, .fields = kAll | kRoadSymbols, .roadSymbols = {sign}},
              {road, road})};

  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    for (int definition : definitions) {
      const auto roads = bench::FeaturesOf<tAT5RoadFeature>(library, in, definition);
      ASSERT_EQ(roads.size(), 2u) << definition;
      const tAT5RoadFeature& read = roads[1];
      EXPECT_EQ(PathOf(read.vertices), road.path);
      EXPECT_EQ(read.height, road.heightMetres);
      EXPECT_EQ(library.ComposeRoadName(in, read.street).ToUtf8(), road.name);
      EXPECT_THAT(read.streets, ElementsAre(read.street));
      EXPECT_EQ(Texts(library, in, read.nameIds), "High/Road/");
      EXPECT_TRUE(library.ReadRoadPlace(in, read.leftPlace).city.IsEmpty());
      EXPECT_EQ(library.ReadRoadPlace(in, read.rightPlace).city.ToUtf8(), kHome.city);
      if (definition == definitions[0]) continue;
      EXPECT_EQ(read.links.at(0).name.ToUtf8(), road.name);
    }
  });
}

TEST(ReadBack, HouseNumbersOnBothSides) {
  tRoadRecord road{.houses = {{1, {1, 9}, {20, 10}}, {20}, {1, {101, 105, true}, {}}}};
  for (int i = 0; i <= 22; ++i) road.path.push_back(At(20 * i, 0));
  tTestMap map;
  const int definition = map.Add({.type = tType::Road,
                                  .fields = kRoadVertices,
                                  .vertexFields = kVertexPosition | kVertexHouses},
                                 {tRoadRecord{.path = road.path}, road});

  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    const auto roads = bench::FeaturesOf<tAT5RoadFeature>(library, in, definition);
    ASSERT_EQ(roads.size(), 2u);
    const struct {
      int road, east, north, number;
    } cases[] = {{0, 10, 1, 0},  {1, 10, 1, 5},    {1, 4, -1, 18},
                 {1, 110, 1, 0}, {1, 435, 1, 104}, {1, 435, -1, 0}};
    for (const auto& c : cases) {
      const tPoint at = At(c.east, c.north);
      const auto number =
          InterpolateHouseNumber(roads[c.road].vertices, c.east / 20 + 1, {at.y, at.x});
      EXPECT_EQ(number.value_or(0), c.number) << c.east << ", " << c.north;
    }
  });
}

TEST(ReadBack, AnAreaWithAHoleInAGridInsideABlock) {
  const tBox here = BoxOf({kHere});
  const tAreaRecord pond{"Pond", {here.Widened(200).Ring(), here.Widened(50).Ring()}, 7.5, kHome};
  tTestMap map;
  const int definition =
      map.Define({.type = tType::Area,
                  .layer = 600,
                  .searchFlags = kSearchable,
                  .fields = kAreaName | kAreaRings | kAreaHeight | kAreaPlace,
                  .areaBands = {{{.fill = kLightRed}, 2}, {{.fill = kLightGreen}}}});
  tGrid& inner = map.sections[0].grid.blocks[0].inner = OneBlockSection(here.Widened(300)).grid;
  inner.blocks[0].records[definition] = {pond};

  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    const auto areas = bench::FeaturesOf<tAT5AreaFeature>(library, in, definition);
    ASSERT_EQ(areas.size(), 1u);
    EXPECT_EQ(areas[0].value, pond.heightMetres);
    EXPECT_EQ(library.ReadRoadPlace(in, areas[0].place).state.ToUtf8(), kHome.state);
    const auto middle = [](tPoint at, double scale) {
      const auto pixels = bench::DrawMaps(bench::ViewOf(at, scale));
      return pixels[pixels.size() / 2];
    };
    EXPECT_EQ(middle(At(120, 0), 4), tDisplay::PalettePixel(kLightRed));
    EXPECT_EQ(middle(At(120, 0), 0.1), tDisplay::PalettePixel(kLightGreen));
    EXPECT_EQ(middle(kHere, 0.1), tDisplay::LogicalPixel(kColourMapCoverage));
    EXPECT_EQ(bench::NameAt(At(120, 0)), "Pond");
    EXPECT_EQ(bench::NameAt(kHere), "");
  });
}

std::vector<uint16_t> Decoded(const tTileRecord& tile) {
  tTestMap map;
  const int definition = map.Add(
      {.type = tType::Tile, .fields = kTileHead | kTileWeights | kTileData | kTileMask}, {tile});
  std::vector<uint16_t> samples;
  bench::WithMap(map, [&](const tAT5Library& library, tAT5Reader& in) {
    auto tiles = bench::FeaturesOf<tAT5RasterTile>(library, in, definition);
    ASSERT_EQ(tiles.size(), 1u);
    DecodeRasterTile(tiles[0]);
    ASSERT_TRUE(tiles[0].samples);
    samples.assign(tiles[0].samples.Get(), tiles[0].samples.Get() + tile.width * tile.height);
  });
  return samples;
}

TEST(ReadBack, TilesOfHeights) {
  const struct {
    tTileCoding coding;
    int side, highest, mostError;
  } cases[] = {{tTileCoding::BitFields, 37, 900, 1},
               {tTileCoding::BitFields, 512, 8800, 1},
               {tTileCoding::Huffman, 512, 100, 0},
               {tTileCoding::Huffman, 37, 3000, 16}};
  for (const auto& c : cases) {
    // Hills, a plain that gives long runs, and a stripe of which nothing is known.
    std::vector<std::optional<int>> metres;
    for (int i = 0; i < c.side * c.side; ++i) {
      const int x = i % c.side, y = i / c.side;
      const int height = y > c.side / 2 ? -20 : c.highest * std::abs(std::sin(x * 0.2 + y * 0.1));
      metres.push_back(y == 5 && x > 3 ? std::nullopt : std::optional(height));
    }
    const auto samples = Decoded(HeightTile(c.side, c.side, metres, c.coding));
    ASSERT_EQ(samples.size(), metres.size());
    for (size_t i = 0; i < samples.size(); ++i) {
      ASSERT_EQ(samples[i] < tAT5RasterTile::kNoData, metres[i].has_value()) << c.side << " " << i;
      if (!metres[i]) continue;
      const int read = (samples[i] & tAT5RasterTile::kHeightBits) - tAT5RasterTile::kSeaLevel;
      ASSERT_NEAR(read, *metres[i], c.mostError) << c.side << " " << i;
    }
  }
}

TEST(ReadBack, APictureTile) {
  constexpr int kWidth = 30, kHeight = 20;
  std::vector<uint8_t> rgb;
  std::vector<uint16_t> expected;
  for (int i = 0; i < kWidth * kHeight; ++i) {
    const uint8_t red = i % kWidth, green = i / kWidth * 3, blue = i % 7;
    rgb.insert(rgb.end(), {uint8_t(red << 3), uint8_t(green << 2), uint8_t(blue << 3)});
    expected.push_back(red << 11 | green << 5 | blue);
  }
  EXPECT_EQ(Decoded(PictureTile(kWidth, kHeight, rgb, 0)), expected);
}

TEST(SaveMap, OverwritesNoExtractAndLeavesNothingBehindWhenItFails) {
  const std::string folder = testing::TempDir() + "maps-" + std::to_string(getpid());
  std::filesystem::create_directories(folder + "/Taken.at5/folder");
  for (const char* name : {"/town.osm.pbf", "/Taken.at5"})
    EXPECT_THROW(SaveMap(tTestMap(), folder + name), std::runtime_error);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
  EXPECT_NO_THROW(SaveMap(tTestMap(), folder + "/TOWN.AT5")) << "cards often have such names";
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace mapmaker
