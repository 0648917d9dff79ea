#include <random>

#include "host/clock.h"
#include "map/database/bench_maps/village.h"
#include "map/database/info_record.h"
#include "map/search/leg.h"
#include "map/search/objects/map_object.h"
#include "map/search/objects/search_all.h"
#include "map/search/search_test.h"

SEARCH_TEST(Places, TheNearestAreThoseOfASearchThroughEverything) {
  const struct {
    const char* what;
    mapmaker::tBox box;
    int count;
  } worlds[] = {{"a list that is read through", {0, 0, 40'000, 40'000}, 600},
                {"rings", {0, 0, 40'000, 40'000}, 3000},
                {"far north", {0, 11'000'000, 9'000'000, 20'000'000}, 1500},
                {"the whole earth", {-kMercatorMaxX, -9'000'000, kMercatorMaxX, 9'000'000}, 2000}};
  std::mt19937 random(2);
  for (const auto& [what, box, count] : worlds) {
    const auto anywhere = [&] {
      return tMercatorPoint(box.y0 + random() % box.Height(), box.x0 + random() % box.Width());
    };
    tMadeMap map(box, box.Width() / 40);
    std::vector<tMercatorPoint> points;
    for (int i = 0; i < count; ++i) {
      points.push_back(anywhere());
      map.Point(std::to_string(i), {points[i].x, points[i].y});
    }
    LoadMaps({map.Bytes(), map.Bytes()});
    for (int i = 0; i < 30; ++i) {
      const tLatLon from = i == 0   ? tLatLon::Degrees(10, 179.99)
                           : i == 1 ? tLatLon::Degrees(89.9, 0)
                                    : tLatLon(anywhere());
      std::vector<float> all, found;
      for (const tMercatorPoint& point : points) all.push_back(tLeg{from, tLatLon(point)}.Nm());
      std::ranges::sort(all);
      all.resize(1 + 2 * i);
      for (const auto& place : FindPlaces({.position = from, .most = int(all.size())})) {
        found.push_back(place.distanceNm);
      }
      ASSERT_EQ(found, all) << what << ' ' << i;
    }
  }
}

SEARCH_TEST(Places, AreFoundByCategoryNameBeginningAndPart) {
  tMadeMap map({-5000, -5000, 900'000, 5000}, 5000);
  map.Point("Bun", {100, 0}).Point("Bunny's", {0, 200}).Point("Big Bun", {300, 0});
  map.Point("Bun", {800'000, 0}).Point("Bull", {400, 0}, tMadeMap::kButcher);
  map.Point("Vienna", {500'000, 0}, tMadeMap::kCity);
  LoadMaps({map.Bytes()});
  InsertCard({{"own.csv", "0.0001,0,Buoy\n20,20,Bunker\n"}});
  UseCityNames("Vienna,Wien,1\n");
  const tSearchGroup shops{"Shops"};
  const struct {
    tPlacesQuery query;
    tNames names;
  } cases[] = {
      {{shops}, {"Bun", "Bunny's", "Big Bun", "Bull", "Bun"}},
      {{{"Shops", "Butchers", true}}, {"Bull"}},
      {{shops, "bun", true}, {"Bun", "Bun"}},
      {{shops, "Bun*", true}, {"Bun", "Bunny's", "Bun"}},
      {{shops, "*", true}, {}},
      {{shops, "un", false}, {"Bun", "Bunny's", "Big Bun"}},
      {{{"Cities"}, "Wie*", true}, {"Vienna"}},
      {{{}, "Bunk*", true}, {"Bunker"}},
      {{.most = 2}, {"Buoy", "Bun"}},
      {{.most = 99}, {"Buoy", "Bun", "Bunny's", "Big Bun", "Bull", "Vienna", "Bun", "Bunker"}},
      {{.most = 0}, {}},
      {{{"Hotels"}}, {}}};
  for (const auto& c : cases) EXPECT_EQ(NamesOf(FindPlaces(c.query)), c.names) << c.query.text;

  const tPlaceResult bun = FindPlaces({shops}).at(0);
  EXPECT_NEAR(bun.distanceNm, 100 / 1852.0, 1e-3);
  EXPECT_NEAR(bun.bearing, std::numbers::pi / 2, 1e-3);
  EXPECT_EQ(InfoOf(bun.object)->subcategory, "Bakers");
}

SEARCH_TEST(Places, AListedAreaLiesAtItsFirstCorner) {
  tTestMap map = village::Map();
  map.listedFeature = village::kPond;
  map.listed = {tBytes().Text("Far Pond").Packed(1).Add(village::Ring(9000, 500, 9100, 500))};
  LoadMaps({map.Bytes()});
  const auto found = FindPlaces({{"Water"}, "Far*", true});
  ASSERT_THAT(NamesOf(found), ElementsAre("Far Pond"));
  EXPECT_EQ(tMercatorPoint(found[0].position), tMercatorPoint(500, 9000));
}

SEARCH_TEST(Places, ASlowSearchTellsWhatItHasEveryHalfSecond) {
  tMadeMap map;
  for (int i = 0; i < 20; ++i) map.Point("Shop", {4000 - 10 * i, 0});
  LoadMaps({map.Bytes()});
  /** A tenth of a second passes with each look at it. */
  struct tRacingClock : host::Clock {
    std::int64_t Milliseconds() override { return now += 100; }
    std::int64_t UtcSeconds() override { return usual.UtcSeconds(); }
    std::int32_t ZoneOffset(std::int64_t utc) override { return usual.ZoneOffset(utc); }
    void SleepUntil(std::int64_t ms) override { usual.SleepUntil(ms); }
    host::Clock& usual = host::TheClock();
    std::int64_t now = usual.Milliseconds();
  } clock;
  std::vector<std::size_t> told;
  const tAbortFlag abort = false;
  const auto note = [&](const tPlacesFound& found) {
    EXPECT_FALSE(found.isFinal);
    told.push_back(found.places.size());
  };
  host::SetClock(&clock);
  const auto all = SearchAll({}, {abort, note});
  host::SetClock(&clock.usual);
  told.resize(4);
  EXPECT_THAT(told, ElementsAre(3, 8, 13, 18));
  EXPECT_EQ(all.value().places.size(), 20u);
}

SEARCH_TEST(MapObjects, TheLast120ComeFromMemoryUntilTheMapsChange) {
  tMadeMap map;
  for (int i = 0; i <= 121; ++i) map.Point("Shop", {i, 0});
  LoadMaps({map.Bytes()});
  const auto shop = [](int east) { return FindMapObjectAt({0, east}, "Shop"); };
  const tSharedHandle first = shop(0), second = shop(1);
  for (int i = 2; i < 120; ++i) shop(i);
  EXPECT_EQ(shop(0), first);
  shop(120);
  EXPECT_EQ(shop(0), first);
  EXPECT_TRUE(shop(1) && !(shop(1) == second));
  EXPECT_FALSE(FindMapObjectAt({0, 0}, "Other"));
  LoadMaps({});
  EXPECT_FALSE(shop(0));
}
