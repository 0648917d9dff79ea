// links: bench_maps map_search map_maker
#include "fuzz/fuzz.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/search/made_map.h"
#include "map/search/names/list_search.h"
#include "map/search/names/name_index.h"
#include "map/search/names/object_names.h"
#include "map/search/objects/search_all.h"
#include "map/search/roads/exits.h"
#include "map/search/roads/street_search.h"

namespace {

const tAbortFlag kGoOn = false;

void Load(const char* name, std::span<const std::uint8_t> bytes) {
  map_bench::Reset();
  map_bench::PutFile(name, {bytes.begin(), bytes.end()});
  map_bench::Rescan();
}

std::string Town(int version) {
  tMadeMap map;
  map.Street("Main", {{0, 0}, {50, 0}, {99, 9}}, {"Kelby"}, {{1, {1, 9}, {2, 8}}, {1, {11, 19}}});
  map.Street("I-9", {{20, -20}, {20, 20}}, {"Dover"});
  map.Exit("I-9", 1, {20, 0}).Exit("I-9", 2, {20, 20});
  return map.Point("Bun", {}).Point("Bun", {9, 9}).Point("Roll", {}).Bytes(version);
}

bool Walk(const auto& index) {
  const std::optional<tNamePosition> at = index.FindNearest("K");
  if (!at) return true;
  index.GetMergedPosition(index.Spin(false, *at, 1).value_or(*at));
  return index.GetWindow(*at, 9, 4).rows.size() <= 9;
}

}  // namespace

bool FuzzNameTables(std::span<const std::uint8_t> bytes) {
  Load("damaged.at5", bytes);
  SearchHouseAddresses({13, {"Main"}, {"Kelby", "", "", ""}}, kGoOn);
  SearchIntersections("Main", "I-9", {}, kGoOn);
  FindStreetLocalities({"Main"}, {}, kGoOn);
  if (const auto next = FindNextExit({}, 1, {"I-9"})) {
    FindExitReference(FindExitDetails(next->reference).object);
    ListHighwayExits({"I-9"});
  }
  auto page = SearchNames({}, "C", 2, 1, kGoOn).value().rows;
  ScrollNames({}, page, -3);
  const auto places = SearchAll({.most = 2}, {kGoOn, [](auto) {}}).value().places;
  return places.size() <= 2 && Walk(kStreetIndex) && Walk(kHighwayIndex) && Walk(kLocalityIndex);
}
FUZZ(FuzzNameTables, {Town(10), Town(7)})

bool FuzzSearchIndex(std::span<const std::uint8_t> bytes) {
  Load("damaged.bin", bytes);
  LookupIndexFlags("Belgium");
  tSharedHandle context;
  for (const auto level : {tListQuery::Top, tListQuery::Sub, tListQuery::Pairs}) {
    SearchNameList({level, tListQuery::Prefix, "", 3, context});
    const auto page = SearchNameList({level, tListQuery::Backward, "Z", 4, context}).matches;
    if (page.size() > 4) return false;
    if (!page.empty()) context = (level == tListQuery::Top ? page.front() : page.back()).object;
  }
  return true;
}
FUZZ(FuzzSearchIndex, {MadeSearchIndex()})
