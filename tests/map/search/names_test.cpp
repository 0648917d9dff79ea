#include <random>
#include <set>

#include "map/search/names/name_index.h"
#include "map/search/names/object_names.h"
#include "map/search/search_test.h"

namespace {

std::string StreetMap(const tNames& names, int version = 10) {
  tMadeMap map;
  for (const std::string& name : names) map.Street(name, {{0, 0}, {9, 9}});
  return map.Bytes(version);
}

std::string StreetAt(const std::optional<tNamePosition>& position) {
  return kStreetIndex.Read(position.value()).value().name.ToUtf8();
}

tPage<tNearestResult> ShopsAround(const tString& text, int rows, int row) {
  SearchBridge().RequestNameSearch({"Shops"}, text, rows, row);
  return Answer(SearchBridge().names);
}

}  // namespace

SEARCH_TEST(Names, OfSeveralMapsAreAllOfThemSortedWithoutDoubles) {
  std::mt19937 random(1);
  std::multiset<std::string> streets, shops;
  std::vector<std::string> files;
  for (const int count : {300, 1, 80}) {
    tMadeMap map;
    std::set<std::string> own;
    for (int i = 0; i < count; ++i) {
      std::string name(1 + random() % 3, 'A');
      for (char& letter : name) letter = char('A' + random() % 7);
      if (own.insert(name).second) map.Street(name, {{0, 0}, {9, 9}}), streets.insert(name);
      map.Point(name, {int(random() % 4000), 0}, i % 2 ? tMadeMap::kBaker : tMadeMap::kButcher);
      shops.insert(name);
    }
    files.push_back(map.Bytes());
  }
  LoadMaps(files);
  tNames all;
  std::ranges::unique_copy(streets, std::back_inserter(all));

  EXPECT_EQ(kStreetIndex.Count(), std::ssize(streets));
  EXPECT_EQ(StreetAt(kStreetIndex.FindFirst()), all.front());
  for (const std::string& name : all) {
    const tNamePosition at = kStreetIndex.Find({name}).value();
    const auto page = kStreetIndex.GetWindow(at, 1000, 500);
    ASSERT_EQ(NamesOf(page.rows), all) << name;
    EXPECT_EQ(all[page.selected], name);
    EXPECT_EQ(page.rows[page.selected].duplicates, int(streets.count(name)));
    EXPECT_EQ(kStreetIndex.GetMergedPosition(at),
              std::distance(streets.begin(), streets.lower_bound(name)));
  }
  const tPage<tNearestResult> page = ShopsAround("D", 1000, 500);
  EXPECT_EQ(NamesOf(page.rows), all);
  for (const auto& row : page.rows) EXPECT_EQ(row.count, int(shops.count(row.name.ToUtf8())));
}

SEARCH_TEST(Names, AWindowPutsTheNameOnItsRowAsFarAsTheEndsAllow) {
  LoadMaps({StreetMap({"A", "C", "E", "G", "I", "K"}), StreetMap({"B", "D", "F", "H", "J", "K"})});
  const struct {
    const char* reached;
    int rows, row;
    const char* shown;
  } cases[] = {{"F", 5, 2, "DE[F]GH"}, {"A", 5, 2, "[A]BCDE"}, {"I", 9, 4, "DEFGH[I]JK"},
               {"F", 3, -3, "[F]GH"},  {"F", 3, 20, "DE[F]"},  {"F", 0, 0, ""}};
  for (const auto& c : cases) {
    const auto page = kStreetIndex.GetWindow(*kStreetIndex.Find({c.reached}), c.rows, c.row);
    std::string shown;
    for (const std::string& name : NamesOf(page.rows)) {
      shown += std::ssize(shown) == page.selected ? "[" + name + "]" : name;
    }
    EXPECT_EQ(shown, c.shown);
  }
}

SEARCH_TEST(Names, ALetterIsSpunThroughAllMapsAndRoundTheEnd) {
  LoadMaps({StreetMap({"Beech Way"}), StreetMap({"Ash", "Beech", "Birch", "Oak"}),
            StreetMap({"Bay", "Élan", "Elm"})});
  const struct {
    const char* from;
    int cursor;
    bool up;
    const char* to;
  } cases[] = {{"Ash", 0, true, "Bay"},         {"Beech", 0, true, "Élan"},
               {"Oak", 0, true, "Ash"},         {"Ash", 0, false, "Oak"},
               {"Elm", 0, false, "Bay"},        {"Bay", 1, true, "Beech"},
               {"Birch", 1, true, "Bay"},       {"Bay", 1, false, "Birch"},
               {"Beech", 5, true, "Beech Way"}, {"Oak", 2, true, "Oak"}};
  for (const auto& c : cases) {
    EXPECT_EQ(StreetAt(kStreetIndex.Spin(c.up, *kStreetIndex.Find({c.from}), c.cursor)), c.to)
        << c.from << ' ' << c.cursor << ' ' << c.up;
  }
}

SEARCH_TEST(Names, WhatIsTypedLeadsToTheNextNameWithOrWithoutAnOrdinalMark) {
  LoadMaps({StreetMap({"42nd Street", "425 Plaza", "Ash", "Oak"}), StreetMap({"Elm", "West 123"})});
  const char* const cases[][2] = {{"42nd", "42nd Street"},
                                  {"b", "Elm"},
                                  {"West 123", "West 123"},
                                  {"oak", "Oak"},
                                  {"Zz", "West 123"}};
  for (const auto& [typed, found] : cases)
    EXPECT_EQ(StreetAt(kStreetIndex.FindNearest(typed)), found);
  EXPECT_FALSE(kStreetIndex.Find({"El"}));
}

SEARCH_TEST(Names, CitiesOfOneNameStayApartByTheirStates) {
  const auto city = [](const char* name, const char* state) {
    return tMadeMap().Street("Main", {{0, 0}, {9, 9}}, {name, "", state, "USA"}).Bytes();
  };
  LoadMaps({city("Salem", "OR"), city("Salem", "MA"), city("Boston", "MA"), city("Salem", "OR")});
  const auto rows = kLocalityIndex.GetWindow(*kLocalityIndex.FindNearest("Sa"), 9, 4).rows;
  ASSERT_THAT(NamesOf(rows), ElementsAre("Boston MA", "Salem MA", "Salem OR"));
  EXPECT_EQ(rows[2].duplicates, 2);
  EXPECT_EQ(kLocalityIndex.Find(rows[2].key), rows[2].position);
  EXPECT_EQ(kLocalityIndex.Find({"Salem", "", "WA", "USA"}), rows[1].position);
}

SEARCH_TEST(Names, OfOlderMapsStandAmongThoseOfModernOnes) {
  LoadMaps({StreetMap({"Elm", "Oak"}, 7), StreetMap({"Ash", "Elm", "Fir"})});
  const auto page = kStreetIndex.GetWindow(*kStreetIndex.Find({"Oak"}), 9, 8);
  EXPECT_THAT(NamesOf(page.rows), ElementsAre("Ash", "Elm", "Fir", "Oak"));
}

SEARCH_TEST(Names, APositionDiesWithItsMaps) {
  LoadMaps({StreetMap({"New"})});
  const tNamePosition position = *kStreetIndex.FindFirst();
  LoadMaps({StreetMap({"Other"}), StreetMap({"Other"})});
  EXPECT_FALSE(kStreetIndex.Read(position));
  EXPECT_FALSE(kStreetIndex.Spin(true, position, 0));
  EXPECT_THAT(kStreetIndex.GetWindow(position, 9, 4).rows, IsEmpty());
}

SEARCH_TEST(ObjectNames, APageSelectsWhatFitsBestAndScrollsToTheEnds) {
  tMadeMap map;
  for (const char* name : {"Ab", "Bb", "Cb", "Db", "Eb", "Fb", "Gb", "Hb"}) map.Point(name, {});
  LoadMaps({map.Bytes()});
  const struct {
    const char* typed;
    int rows, row;
    const char *first, *selected;
  } cases[] = {{"Db", 3, 1, "Cb", "Db"}, {"d", 3, 1, "Cb", "Db"}, {"Dz", 3, 1, "Cb", "Db"},
               {"", 3, 1, "Ab", "Ab"},   {"Z", 3, 1, "Fb", "Hb"}, {"Db", 3, 9, "Bb", "Db"}};
  for (const auto& c : cases) {
    const auto page = ShopsAround(c.typed, c.rows, c.row);
    ASSERT_EQ(std::ssize(page.rows), c.rows) << c.typed;
    EXPECT_EQ(page.rows[0].name, c.first) << c.typed;
    EXPECT_EQ(page.rows.at(page.selected).name, c.selected) << c.typed;
  }
  EXPECT_THAT(ShopsAround("A", 0, 0).rows, IsEmpty());

  auto rows = ShopsAround("A", 3, 0).rows;
  const struct {
    int by, moved;
    tNames shown;
  } scrolls[] = {{-1, 0, {"Ab", "Bb", "Cb"}},  {4, 4, {"Eb", "Fb", "Gb"}},
                 {0, 0, {"Eb", "Fb", "Gb"}},   {3, 1, {"Fb", "Gb", "Hb"}},
                 {-2, -2, {"Db", "Eb", "Fb"}}, {-9, -3, {"Ab", "Bb", "Cb"}}};
  for (const auto& scroll : scrolls) {
    EXPECT_EQ(ScrollNames({"Shops"}, rows, scroll.by), scroll.moved);
    EXPECT_EQ(NamesOf(rows), scroll.shown);
  }
}

SEARCH_TEST(ObjectNames, OneRowStandsForAllOfANameAndKnowsWhetherTheyAreOnePlace) {
  tMadeMap map;
  for (int i = 0; i < 1000; ++i) map.Point("Chain", {i < 999 ? 0 : 3, 0});
  map.Point("Twice", {10, 0}).Point("Twice", {12, 2}, tMadeMap::kButcher);
  LoadMaps({map.Bytes()});
  for (const char* typed : {"A", "Z"}) {
    const auto rows = ShopsAround(typed, 9, 4).rows;
    ASSERT_THAT(NamesOf(rows), ElementsAre("Chain", "Twice"));
    EXPECT_EQ(std::tuple(rows[0].count, rows[0].samePlace), std::tuple(1000, false));
    EXPECT_EQ(std::tuple(rows[1].count, rows[1].samePlace), std::tuple(2, true));
  }
  SearchBridge().RequestNameSearch({"Shops", "Butchers", true}, "", 9, 4);
  EXPECT_THAT(NamesOf(Answer(SearchBridge().names).rows), ElementsAre("Twice"));
}

SEARCH_TEST(SearchIndex, ListsByPrefixAndByPageAlsoUnderTranslatedNames) {
  using enum tListQuery::tLevel;
  using enum tListQuery::tWay;
  const auto list = [](const tListQuery& query) {
    SearchBridge().RequestListSearch(query);
    return Answer(SearchBridge().ListSlot(query));
  };
  EXPECT_THAT(list({Top, Prefix, "", 9}).matches, IsEmpty());
  EXPECT_EQ(LookupIndexFlags("Austria"), 0u);

  LoadMaps({MadeSearchIndex()});
  UseCityNames("Belgium,Belgien,1\nVienna,Wien,1\nParis,Bari,1\n");
  const tSharedHandle austria = list({Top, Prefix, "au", 9}).matches.at(0).object;
  const tNameMatch wien = list({Sub, Prefix, "W", 9, austria}).matches.at(0);
  EXPECT_EQ(std::tuple(wien.name, wien.text2, wien.flagB), std::tuple("Wien", "Vienna", true));
  const struct {
    tListQuery query;
    tNames names;
    bool hasMore = false;
  } cases[] = {{{Top, Prefix, "B", 9}, {"Belgien", "Belgium"}},
               {{Top, Prefix, "Netherlands ", 9}, {"Netherlands Antilles"}},
               {{Top, Prefix, "", 1}, {"Austria", "Belgium"}, true},
               {{Top, Prefix, "X", 9}, {}},
               {{Top, Forward, "B", 2}, {"Belgien", "Belgium"}},
               {{Top, Forward, "O", 2}, {"Netherlands", "Netherlands Antilles"}},
               {{Top, Backward, "Belgium", 2}, {"Belgien", "Belgium"}},
               {{Top, Backward, "A", 2}, {"Austria", "Belgien"}},
               {{Sub, Forward, "", 9, austria}, {"Graz", "Vienna", "Wien"}},
               {{Pairs, Forward, "", 9, wien.object}, {"Prater", "Ringstrasse"}},
               {{Pairs, Prefix, "", 9}, {}}};
  for (const auto& c : cases) {
    const tNameMatches found = list(c.query);
    EXPECT_EQ(NamesOf(found.matches), c.names) << c.query.text;
    EXPECT_EQ(found.hasMore, c.hasMore);
  }
  EXPECT_EQ(list({Pairs, Prefix, "P", 9, wien.object}).matches.at(0).text2, "Leopoldstadt");
  EXPECT_EQ(LookupIndexFlags("Netherlands Antilles"), 1u);
  EXPECT_EQ(LookupIndexFlags("Netherlands"), 0u);
}
