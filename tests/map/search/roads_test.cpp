#include "map/search/names/name_index.h"
#include "map/search/roads/exits.h"
#include "map/search/search_test.h"

namespace {

const mapmaker::tPlace kKelby{"Kelby", "North", "RI", "USA", "2899"};
const mapmaker::tPlace kDover{"Dover", "South", "RI", "USA", "12345"};
const mapmaker::tPlace kRibe{"Ribe", "", "", "Denmark", "6760"};
const tLocality kInDover{"Dover", "", "RI", "USA"};

std::vector<tAddressResult> Addresses(const tAddressQuery& query) {
  SearchBridge().RequestAddressSearch(query);
  return Answer(SearchBridge().addresses);
}

std::vector<tIntersectionResult> Crossings(const tString& first, const tString& second,
                                           const tSearchArea& area = {}) {
  SearchBridge().RequestIntersection(first, second, area);
  return Answer(SearchBridge().intersections);
}

std::string Text(const tMercatorPoint& point) {
  return std::to_string(point.x) + "," + std::to_string(point.y);
}

}  // namespace

SEARCH_TEST(Addresses, LieBesideTheirStreetOrAreTheNearestOfEachCity) {
  tMadeMap map;
  map.Street("Main St", {{0, 0}, {100, 0}, {100, 100}}, kKelby,
             {{1, {1, 11}, {2, 12}}, {1, {11, 31}, {32, 12}}});
  map.Street("Main St", {{0, 500}, {100, 500}}, kKelby, {{1, {101, 241}, {}}});
  map.Street("Main", {{0, 1000}, {100, 1000}}, kDover, {{1, {2301, 2401}, {}}});
  map.Street("Mainsail", {{0, 0}, {100, 0}}, kKelby, {{1, {1, 11}, {}}});
  map.Street("Gap", {{0, 0}, {50, 0}, {50, 0}, {900, 0}, {950, 0}}, kKelby, {{4, {1, 101}, {}}});
  map.Street("West 123", {{0, 0}, {100, 0}}, kKelby, {{1, {7, 7}, {}}});
  LoadMaps({map.Bytes(), map.Bytes()});
  const struct {
    tAddressQuery query;
    tNames found;  // number, miss and place
  } cases[] = {{{3, {"Main"}}, {"3 0 20,20"}},
               {{4, {"main st"}}, {"4 0 20,-20"}},
               {{11, {"Main"}}, {"11 0 100,20"}},
               {{28, {"Main"}}, {"28 0 120,20"}},
               {{251, {"Main"}}, {"241 10 100,520"}},
               {{401, {"Main"}}, {"2301 1900 0,1020", "241 160 100,520"}},
               {{401, {"Main"}, kInDover}, {"2301 1900 0,1020"}},
               {{401, {"Main"}, {}, "nor"}, {"241 160 100,520"}},
               {{2351, {"Main"}, {}, "234"}, {"2351 0 50,1020"}},
               {{91, {"Gap"}}, {"91 0 940,20"}},
               {{7, {"West 123"}}, {"7 0 50,20"}},
               {{3, {"Mai"}}, {}}};
  for (const auto& c : cases) {
    tNames found;
    for (const tAddressResult& a : Addresses(c.query)) {
      found.push_back(std::to_string(a.houseNumber) + " " + std::to_string(a.matchValue) + " " +
                      Text(a.position));
    }
    EXPECT_EQ(found, c.found) << c.query.houseNumber << ' ' << c.query.street.name;
  }
}

SEARCH_TEST(Streets, LongAnswersAreWhole) {
  tMadeMap map;
  for (int i = 0; i < 60; ++i) {
    map.Street("Main", {{0, 50 * i}, {100, 50 * i}}, {std::to_string(i)}, {{1, {1, 9}, {}}});
  }
  LoadMaps({map.Street("Long", {{50, -50}, {50, 4000}}).Bytes()});
  EXPECT_EQ(Addresses({5, {"Main"}}).size(), 60u);
  EXPECT_EQ(Crossings("Long", "Main").size(), 60u);
  SearchBridge().RequestStreetLocalities({"Main"}, {});
  EXPECT_EQ(Answer(SearchBridge().streets).size(), 60u);
}

SEARCH_TEST(Streets, AreListedOnceForEachPlaceOfTheArea) {
  tMadeMap map;
  map.Street("Main", {{0, 0}, {9, 0}}, kKelby).Street("Main", {{9, 0}, {19, 0}}, kKelby);
  map.Street("Main", {{50, 0}, {59, 0}}, kDover).Street("Main", {{70, 0}, {79, 0}}, kRibe);
  map.Street("Cross", {{5, -5}, {55, 5}, {55, -5}});
  LoadMaps({map.Bytes(), map.Bytes()});
  const struct {
    tSearchArea area;
    tNames codes;
  } cases[] = {
      {{}, {"02899", "12345", "6760"}},      {{true, kInDover}, {"02899", "12345", "6760"}},
      {{false, kInDover}, {"12345"}},        {{true, {}, false, "02899"}, {"02899"}},
      {{true, {}, false, "6760"}, {"6760"}}, {{false, kInDover, false, "02899"}, {}}};
  for (const auto& c : cases) {
    SearchBridge().RequestStreetLocalities({"Main"}, c.area);
    tNames codes;
    for (const auto& street : Answer(SearchBridge().streets)) {
      codes.push_back(street.postalCode.ToUtf8());
    }
    EXPECT_EQ(codes, c.codes);
  }
}

SEARCH_TEST(Intersections, AreWhereLinesMeetEndsIncluded) {
  const struct {
    const char* name;
    mapmaker::tPath path;
    tNames crossings;
  } cases[] = {{"Due north", {{31, -50}, {31, 50}}, {"31,0"}},
               {"End on", {{100, 0}, {133, 77}}, {"100,0"}},
               {"Crescent", {{10, 0}, {15, 30}, {20, 0}}, {"10,0", "20,0"}},
               {"Hairpin", {{10, 9}, {10, -9}, {12, -9}, {12, 9}}, {"10,0"}},
               {"In line", {{50, 0}, {200, 0}}, {}},
               {"Gap", {{5, 20}, {5, 9}, {5, 9}, {5, -9}, {5, -20}}, {}},
               {"Short", {{5, 20}, {5, 1}}, {}}};
  tMadeMap others;
  for (const auto& c : cases) others.Street(c.name, c.path, kKelby);
  LoadMaps({tMadeMap().Street("Main", {{0, 0}, {100, 0}}, kKelby).Bytes(), others.Bytes()});
  for (const auto& c : cases) {
    tNames found;
    for (const auto& crossing : Crossings("Main", c.name)) found.push_back(Text(crossing.position));
    EXPECT_EQ(found, c.crossings) << c.name;
  }
  EXPECT_EQ(Crossings("Main", "End on", {false, {"kelby", "", "", ""}, false, "02899"}).size(), 1u);
  EXPECT_THAT(Crossings("Main", "End on", {false, kInDover}), IsEmpty());
  EXPECT_THAT(Crossings("Main", "End on", {true, {}, false, "12345"}), IsEmpty());
}

SEARCH_TEST(Exits, OfSeveralMapsComeInTheirOrderAndTheNextIsAhead) {
  const auto highway = [](std::vector<int> orders) {
    tMadeMap map;
    for (const int order : orders) map.Exit("I-9", order, {100 * order, 0});
    return map.Street("I-9", {{0, 0}, {900, 0}}).Bytes();
  };
  LoadMaps({highway({5, 7, 8}), highway({3, 6, 7})});
  const std::vector<tExitEntry> all = ListHighwayExits({"I-9"});
  ASSERT_THAT(NamesOf(all), ElementsAre("3", "5", "6", "7", "8"));

  constexpr double kEast = std::numbers::pi / 2, kWest = 3 * kEast;
  const struct {
    int east;
    std::optional<double> heading;
    const char* next;
  } cases[] = {{510, {}, "5"},    {490, kEast, "5"}, {510, kEast, "6"}, {510, kWest, "5"},
               {490, kWest, "3"}, {900, kEast, "8"}, {0, kWest, "3"}};
  for (const auto& c : cases) {
    const tNextExit next = FindNextExit({10, c.east}, c.heading, {"I-9"}).value();
    EXPECT_EQ(next.label, c.next) << c.east;
    EXPECT_EQ(next.isReversed, c.heading == kWest);
  }
  EXPECT_FALSE(FindNextExit({}, {}, {"I-10"}));

  const tExitReference six = all[2].reference;
  EXPECT_EQ(FindExitReference(FindExitDetails(six).object), six);
  for (const tExitReference& none : {tExitReference(),
                                     {six.map, 1, 0},
                                     {six.map, 0, 3},
                                     {six.map, 0, -1},
                                     {{six.map.index, six.map.scan - 1}, 0, 0}}) {
    SearchBridge().RequestHighwayExit(none);
    EXPECT_FALSE(Answer(SearchBridge().exit).object);
  }
}
