#include "graphics/map_colours.h"
#include "map/database/database_proxy.h"
#include "map/database/map_test.h"
#include "map/database/search/house_numbers.h"
#include "map/database/search/object_search.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

namespace {

using enum tMapObjectKind;

class MapSearches : public tMapTest {
 protected:
  MapSearches() { Load({village::Map()}); }

  static std::vector<tString> Around(tRingSearch search, double enoughNm = kWholeWorldNm) {
    std::vector<tString> names;
    search.onResult = [&](const tRef<tAT5InfoRecord>& info) {
      names.push_back(info->name);
      return enoughNm;
    };
    SearchAllRings(search);
    return names;
  }
};

}  // namespace

TEST_F(MapSearches, TheCursorNamesWhatIsDrawnThere) {
  const struct {
    int east, north;
    tMapObjectKind kind;
    const char* name;
  } cases[] = {{-150, 50, Area, "Mill Pond"},
               {-200, 0, None, ""},
               {3, 102, Point, "Baker"},
               {14, 100, Point, "Bank"},
               {0, 203, Line, "51 N Main St\nKelby, RI"},
               {274, 197, Line, "96 N Main St\nKelby, RI"},
               {351, -100, Line, "Old Track"},
               {-200, -280, Line, "I-95"},
               {4, -280, Exit, "Exit 12"},
               {0, -100, TideStation, "Kelby Pier"}};
  for (const int rotation : {0, 140}) {
    const tPicture picture(ViewOf({}, 1, rotation));
    for (const auto& c : cases) {
      const tCursorAnswer answer = picture.Ask({c.north, c.east});
      EXPECT_EQ(answer.kind, c.kind) << c.name;
      EXPECT_EQ(answer.name, c.name);
    }
  }
}

TEST_F(MapSearches, SomeCountriesWriteTheNumberLast) {
  struct : tStreetCustoms {
    bool NumberFollowsStreet(const tString&) override { return true; }
  } customs;
  SetStreetCustoms(&customs);
  EXPECT_EQ(tPicture(ViewOf({}, 1)).Ask({203, 0}).name, "N Main St 51\nKelby, RI");
  SetStreetCustoms(nullptr);
}

TEST_F(MapSearches, TheHeightComesFromContoursOrTerrainInTheUsersUnit) {
  const tPicture picture(ViewOf({}, 1));
  EXPECT_EQ(picture.Ask({50, 101}).height, "328ft");
  tUnitSettings units;
  units.distance = tDistanceUnit::Metric, units.altitude = tAltitudeUnit::Meters;
  kUnitSettings.Save(units);
  EXPECT_EQ(picture.Ask({50, 200}).height, "200m");
  EXPECT_EQ(picture.Ask({0, 125}).height, "124m");
  EXPECT_FALSE(picture.Ask({0, 125}).object);
  EXPECT_EQ(picture.Ask({0, 50}).height, "") << "with contours on one side only";
  EXPECT_EQ(tPicture(ViewOf({500, 1500}, 2)).Ask({750, 1500}).height, "2000m");
}

TEST_F(MapSearches, WaterHasNoHeight) {
  using namespace village;
  const tMercatorRect place{-200, -200, 200, 200};
  const auto contour = [](int x) {
    return tBytes().U8(0).U16(100).Line({{x, -100}, {x, 0}, {x, 100}});
  };
  const tBytes lake = tBytes().Text("").Packed(1).Add(Ring(-80, -80, 0, 80));
  tTestMap map = Map();
  map.sections = {
      {place, GridOf(place, 1, {{{kPond, lake}, {kContour, contour(-90).Add(contour(90))}}})}};
  for (const int colour : {+kMapWater, +kMapShallows}) {
    map.definitions[kPond] = AreaDefinition("Lakes", 100, colour);
    Load({map});
    const tPicture picture(ViewOf({}, 1));
    EXPECT_EQ(picture.Ask({0, -40}).height, "") << colour;
    EXPECT_EQ(picture.Ask({0, 40}).height, "328ft");
  }
}

TEST_F(MapSearches, AnObjectIsFoundAgainByItsExactPlaceAndName) {
  const tMapObjectInfo bank =
      tDatabaseProxy().GetObjectInfo(SearchObjectAtPoint({100, 20}, "BANK")).value();
  EXPECT_EQ(std::tuple(bank.position, bank.category, bank.subcategory, bank.iconSet),
            std::tuple(tMercatorPoint(100, 20), "Things", "Shops", kAtlasIconSet));
  EXPECT_EQ(std::tuple(bank.address, bank.phone, bank.place.city, bank.place.postalCode),
            std::tuple("7 Market Sq", "401-555-0123", "Kelby", "02840"));
  EXPECT_FALSE(SearchObjectAtPoint({100, 21}, "Bank"));
  EXPECT_FALSE(SearchObjectAtPoint({100, 20}, "Ban"));

  const tSharedHandle found = SearchObjectAtPoint({-280, 0}, "I-95 Exit 12");
  const auto* exit = InfoOf<tAT5ExitInfo>(found);
  ASSERT_TRUE(exit);
  const tAT5Library& map = *Catalogue().Find(exit->map);
  tAT5Reader in;
  map.OpenReader(in);
  EXPECT_EQ(map.ComposeRoadName(in, exit->street), "N Ridge St");
  EXPECT_EQ(map.ReadFeatureAt<tAT5PointFeature>(in, exit->feature, exit->filePosition - map.base)
                ->exit.leadsTo,
            "Kelby");
}

TEST_F(MapSearches, RingsGiveEachPointOnceAndEndWhenThereAreEnough) {
  EXPECT_THAT(Around({}), ElementsAre("Baker", "Bank", "Exit 12", "Kelby Pier", "Butcher"));
  EXPECT_THAT(Around({.category = "things", .subcategory = "Shops"}, 1),
              ElementsAre("Baker", "Bank"));
  EXPECT_THAT(Around({.name = "bu"}), ElementsAre("Butcher"));
  EXPECT_THAT(Around({.name = "bu", .isWholeName = true}), ElementsAre());
  EXPECT_THAT(Around({.name = "bu", .mostNm = 3}), ElementsAre());
  EXPECT_THAT(Around({.category = "Water"}), ElementsAre());
  EXPECT_THAT(Around({.centre = {9'000'000, kMercatorMaxX - 10}, .name = "Bank"}),
              ElementsAre("Bank"));
  const std::atomic<bool> abort = true;
  EXPECT_LE(Around({.abort = &abort}).size(), 1u);
}

TEST_F(MapSearches, TheNearestHighwayIsKnownByItsStreetNumbers) {
  EXPECT_THAT(FindNearestLine({150'000, 0}, 240'000).value().streets, ElementsAre(2));
  EXPECT_FALSE(FindNearestLine({1000, 0}, 1000));
}

TEST_F(MapSearches, AStationPredictsForTheYearsThatItsMapHas) {
  const tSharedHandle found = SearchObjectAtPoint({-100, 0}, "Kelby Pier");
  tAT5StationSource station = InfoOf<tTideStationInfo>(found)->source.value();
  const tTideState state = station.ReadTidePredictor(2001).value().GetTideAt(400 * 86400).value();
  EXPECT_NEAR(state.high.metres, 7 * 0.3048, 0.01);
  EXPECT_NEAR(state.low.metres, 1 * 0.3048, 0.01);
  for (const int year : {1999, 2002})
    EXPECT_FALSE(station.ReadTidePredictor(year).value().GetTideAt(0));
  station.index = 1;
  EXPECT_FALSE(station.ReadTidePredictor(2001));
}

TEST_F(MapSearches, ACurrentStationThatLacksConstituentsIsRefused) {
  const struct {
    int kind, pairs;
    bool isWhole;
  } cases[] = {{0, 37, true}, {0, 36, false}, {1, 74, true}, {1, 37, false}, {2, 73, false}};
  for (const auto& c : cases) {
    tBytes station = tBytes().U8(1);
    tBytes constants = tBytes().U16(1).U8(0, c.kind).U16(0, 180).U32(0, 0).Packed(c.pairs);
    station.resize(19), constants.resize(609);
    tTestMap map = village::Map();
    map.tides = tBytes().Packed(0, 0, 1).Add(station).Packed(1).Add(constants).Packed(0).U32(0);
    Load({map});
    const tSharedHandle found = SearchObjectAtPoint({-100, 0}, "Kelby Pier");
    EXPECT_EQ(InfoOf<tTideStationInfo>(found)->source->ReadCurrentPredictor(2001).has_value(),
              c.isWhole)
        << c.kind << ' ' << c.pairs;
  }
}
