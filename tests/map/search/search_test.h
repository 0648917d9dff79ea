#pragma once

#include <gmock/gmock.h>

#include "bench/task_bench.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/search/made_map.h"
#include "map/search/search_bridge.h"

using testing::ElementsAre;
using testing::IsEmpty;
using tNames = std::vector<std::string>;

/** The body is the test's, and runs as a task beside the map database and the search, on empty drives
 *  and an empty store. */
#define SEARCH_TEST(suite, name)                     \
  void suite##name();                                \
  TEST(suite, name) { RunOnEmptyUnit(suite##name); } \
  void suite##name()
void RunOnEmptyUnit(void (*body)());

/** In place of those before, once the unit has noticed them. */
void LoadMaps(const std::vector<std::string>& files);
void AwaitDrives();
/** A card for drive A with these lists of points, by their names. */
void InsertCard(const std::vector<std::pair<std::string, std::string>>& files);
/** The names of places, as "name,translation" in rows, until the next test. */
void UseCityNames(const std::string& csv);

/** Until the search task has done all that it was asked. */
void AwaitSearches();
template <class T>
T Answer(tSearchSlot<T>& slot) {
  AwaitSearches();
  return slot.Take().value();
}

tNames NamesOf(const auto& rows) {
  tNames names;
  for (const auto& row : rows) {
    if constexpr (requires { row.key.city; }) {
      names.push_back((row.key.city + " " + row.key.state).ToUtf8());
    } else if constexpr (requires { row.key; }) {
      names.push_back(row.key.name.ToUtf8());
    } else if constexpr (requires { row.label; }) {
      names.push_back(row.label.ToUtf8());
    } else {
      names.push_back(row.name.ToUtf8());
    }
  }
  return names;
}

inline std::vector<tPlaceResult> FindPlaces(const tPlacesQuery& query) {
  SearchBridge().RequestSearchAll(query);
  const tPlacesFound found = Answer(SearchBridge().places);
  EXPECT_TRUE(found.isFinal);
  return found.places;
}
