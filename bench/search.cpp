// links: bench_maps map_search map_maker sqlite3
#include <sqlite3.h>

#include <random>
#include <set>

#include "map/database/bench_maps/map_bench.h"
#include "map/search/made_map.h"
#include "map/search/names/name_index.h"
#include "map/search/names/object_names.h"
#include "map/search/objects/search_all.h"
#include "map/search/user/hit_tests.h"
#include "pairs.h"
#include "userdata/data_storage_proxy.h"

/** Searches in a map file of 200,000 streets and as many shops on its drive. Twenty names from a
 *  prefix are held against SQLite with an index on the same names, in a file and with a prepared
 *  statement; the rest is shown by itself. */
namespace {

constexpr int kNames = 200'000, kSide = 100'000;
const tAbortFlag kGoOn = false;
std::mt19937 dice(1);
std::vector<std::string> names;
sqlite3_stmt* query = nullptr;

std::string Word() {
  std::string word(5 + dice() % 6, ' ');
  for (char& letter : word) letter = char('a' + dice() % 26);
  word[0] += 'A' - 'a';
  return word;
}
std::string AnyPrefix() { return names[dice() % kNames].substr(0, 3); }
tMercatorPoint Anywhere() { return {int(dice() % kSide), int(dice() % kSide)}; }

void MakeMap() {
  tMadeMap map({0, 0, kSide, kSide});
  for (const std::string& name : names) {
    const tMercatorPoint at = Anywhere();
    map.Street(name, {{0, 0}, {9, 9}}).Point(name, {at.x, at.y});
  }
  map_bench::Reset();
  map_bench::PutFile("Large.at5", map.Bytes());
  map_bench::Rescan();
}

void MakeDatabase() {
  sqlite3* db = nullptr;
  sqlite3_open((map_bench::Folder() / "../names.db").c_str(), &db);
  std::string sql = "pragma cache_size = -65536; begin; create table t (name text collate nocase);";
  for (const std::string& name : names) sql += "insert into t values ('" + name + "');";
  sql += "create index i on t (name); commit;";
  sqlite3_exec(db, sql.c_str(), nullptr, nullptr, nullptr);
  sqlite3_prepare_v2(db, "select name from t where name >= ? order by name limit 20", -1, &query,
                     nullptr);
}

void FillStore() {
  const tDataStorageProxy store;
  int id = 0;
  for (int i = 0; i < 1000; ++i) {
    tWaypoint waypoint;
    waypoint.position = Anywhere(), waypoint.name = names[i];
    store->AddWaypoint(waypoint, id);
    store->AddIcon({Anywhere()}, id);
  }
  for (int i = 0; i < 99; ++i) {
    tTrailPoints trail;
    for (tMercatorPoint at = Anywhere(); trail.Count() < 10'000; trail.Append(at, true)) {
      at = {at.y + int(dice() % 41) - 20, at.x + int(dice() % 41) - 18};
    }
    store->AddTrail(id);
    store->SetTrailMaxPoints(id, trail.Count());
    store->AppendTrailPoints(id, trail);
  }
}

void Add(const char* name, auto search) {
  benchmark::RegisterBenchmark(name, [search](benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(search());
  })->Unit(benchmark::kMicrosecond);
}

std::size_t Nearest(const tPlacesQuery& query) {
  return SearchAll(query, {kGoOn, [](auto) {}})->places.size();
}

}  // namespace

int main(int argc, char** argv) {
  std::set<std::string> all;
  while (all.size() < kNames) all.insert(Word() + " Street");
  names.assign(all.begin(), all.end());
  MakeMap();
  MakeDatabase();
  FillStore();

  const auto twentyStreets = [] {
    return kStreetIndex.GetWindow(*kStreetIndex.FindNearest(AnyPrefix()), 20, 0).rows.size();
  };
  // The database has all its pages in memory from their making; so shall the map. Else the ratio
  // tells how many rounds the machine had time for.
  for (int i = 0; i < kNames / 4; ++i) twentyStreets();
  Add("prefix/ours", twentyStreets);
  Add("prefix/yardstick", [] {
    const std::string prefix = AnyPrefix();
    std::vector<std::string> rows;
    sqlite3_bind_text(query, 1, prefix.c_str(), -1, SQLITE_STATIC);
    while (sqlite3_step(query) == SQLITE_ROW) {
      rows.emplace_back(reinterpret_cast<const char*>(sqlite3_column_text(query, 0)));
    }
    sqlite3_reset(query);
    return rows.size();
  });
  Add("typed letter", [] { return SearchNames({}, AnyPrefix(), 30, 2, kGoOn)->rows.size(); });
  Add("100 nearest", [] { return Nearest({.position = tLatLon(Anywhere()), .most = 100}); });
  Add("100 nearest from another ocean",
      [] { return Nearest({.position = tLatLon::Degrees(30, -140), .most = 100}); });
  Add("cursor", [] {
    const tMercatorPoint at = Anywhere();
    const tCursorPlace place{0, at, map_bench::ViewOf(at, 20), {}};
    return FindWaypointAtCursor(place, kGoOn).isFound + FindIconAtCursor(place, kGoOn).isFound +
           FindTrailAtCursor(place, kGoOn).isFound;
  });
  return RunPairs(argc, argv);
}
