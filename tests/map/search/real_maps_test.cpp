#include <fstream>
#include <set>

#include "bench/factory_files.h"
#include "core/date_time.h"
#include "make_map/shapes/plane.h"
#include "make_map/town/osm_file.h"
#include "map/database/info_record.h"
#include "map/search/names/name_index.h"
#include "map/search/roads/exits.h"
#include "map/search/search_test.h"
#include "nav/gps/gps.h"

namespace {

using mapmaker::tPoint;
using tStreets = std::map<std::string, mapmaker::tPaths>;

void LoadFactoryMaps() {
  bench::AddFactoryFiles(map_bench::Folder());
  AwaitDrives();
}

/** The check gets each town with its streets by their names, while its map is the only one. */
void ForEachTown(void (*check)(const mapmaker::tTown&, const tStreets&)) {
  for (const std::string name : {"baltimore", "helsinki"}) {
    const std::string path = SHARED_DATA "/towns/" + name + ".osm.pbf";
    if (!std::filesystem::exists(path)) GTEST_SKIP() << "no real towns here";
    const mapmaker::tTown town = mapmaker::ReadOsmTown(path);
    tStreets streets;
    for (const mapmaker::tWay& way : town.ways) {
      const bool isStreet = way.kind->use >= mapmaker::tWayUse::Street;
      if (isStreet && !way.name.empty()) streets[way.name].push_back(way.path);
    }
    const std::vector<std::uint8_t> file = MapFile(TownMap(town));
    LoadMaps({{file.begin(), file.end()}});
    SCOPED_TRACE(name);
    check(town, streets);
  }
}

double Metres(tPoint a, const tMercatorPoint& b) { return Distance(a, {b.x, b.y}) / StretchAt(a); }

tPoint NearestOf(const mapmaker::tPaths& street, tPoint to) {
  const auto& path = *std::ranges::min_element(
      street, {}, [&](const mapmaker::tPath& p) { return Nearest(p, to).distance; });
  const mapmaker::tNearest nearest = Nearest(path, to);
  return Between(path[nearest.step], path[nearest.step + 1], nearest.share);
}

tSharedHandle StationNamed(const tString& name) {
  return FindPlaces({.text = name, .byName = true}).at(0).object;
}

/** Around a time, which is universal; the day's times are local. */
template <class tPayload>
auto EventNear(std::int32_t utc, const tSharedHandle& station, auto request,
               tSearchSlot<tPayload>& slot) {
  const std::int32_t local = utc + GPS().Local() - GPS().Utc();
  (SearchBridge().*request)(station, local, 332);
  const tPayload day = Answer(slot);
  EXPECT_EQ(day.samples.size(), 332u);
  auto event = std::ranges::min(day.events, {}, [&](auto& e) { return std::abs(e.time - local); });
  EXPECT_NEAR(event.time, local, 5 * 60);
  return event;
}

}  // namespace

SEARCH_TEST(RealTowns, EveryStreetIsFoundByItsBeginningOnce) {
  ForEachTown([](const mapmaker::tTown&, const tStreets& streets) {
    for (const auto& [utf8, paths] : streets) {
      const tString name = utf8;
      const auto page = kStreetIndex.GetWindow(*kStreetIndex.FindNearest(name.Mid(0, 3)), 300, 0);
      EXPECT_EQ(std::ranges::count_if(page.rows.begin() + page.selected, page.rows.end(),
                                      [&](const tDistanceResult& row) {
                                        return row.key.name.ComparePrefix(name, 999, true) == 0;
                                      }),
                1)
          << name;
    }
  });
}

SEARCH_TEST(RealTowns, HousesAreFoundWhereTheyStand) {
  ForEachTown([](const mapmaker::tTown& town, const tStreets& streets) {
    int tried = 0;
    for (const mapmaker::tHouse& house : town.houses) {
      if (!streets.contains(house.street)) continue;
      const tPoint foot = NearestOf(streets.at(house.street), house.at);
      if (Metres(foot, {house.at.y, house.at.x}) > 290 || !town.box.Contains(foot)) continue;
      SearchBridge().RequestAddressSearch({house.number, {house.street}});
      double least = 1e9;
      for (const tAddressResult& address : Answer(SearchBridge().addresses)) {
        if (address.matchValue == 0) least = std::min(least, Metres(foot, address.referencePoint));
      }
      ++tried;
      EXPECT_LT(least, 50) << house.number << ' ' << house.street;
    }
    EXPECT_GT(tried, 1200);
  });
}

SEARCH_TEST(RealTowns, StreetsThatShareANodeCrossThere) {
  ForEachTown([](const mapmaker::tTown& town, const tStreets& streets) {
    struct tArm {
      std::string street;
      std::int64_t east, north;
    };
    std::map<tPoint, std::vector<tArm>> nodes;
    for (const auto& [name, paths] : streets) {
      for (const mapmaker::tPath& path : paths) {
        for (std::size_t i = 1; i < path.size(); ++i) {
          const tArm arm{name, path[i].x - path[i - 1].x, path[i].y - path[i - 1].y};
          nodes[path[i - 1]].push_back(arm), nodes[path[i]].push_back(arm);
        }
      }
    }
    // Where the map's blocks cut them, arms that are nearly in line may become so.
    const auto turn = [](const tArm& a, const tArm& b) {
      const auto metres = [](const tArm& arm) { return std::abs(arm.east) + std::abs(arm.north); };
      return std::abs(a.east * b.north - a.north * b.east) > metres(a) + metres(b);
    };
    int tried = 0;
    for (const auto& [node, arms] : nodes) {
      std::set<std::pair<std::string, std::string>> pairs;
      for (const tArm& a : arms) {
        for (const tArm& b : arms) {
          if (a.street < b.street && turn(a, b)) pairs.emplace(a.street, b.street);
        }
      }
      for (const auto& [first, second] : town.box.Contains(node) ? pairs : decltype(pairs)()) {
        SearchBridge().RequestIntersection(first, second, {});
        const auto found = Answer(SearchBridge().intersections);
        const auto isThere = [&](auto& crossing) { return Metres(node, crossing.position) < 3; };
        EXPECT_TRUE(found.size() == 10 || std::ranges::any_of(found, isThere))
            << first << " and " << second << ' ' << found.size();
        ++tried;
      }
    }
    EXPECT_GT(tried, 150);
  });
}

SEARCH_TEST(RealTowns, ExitsAreThoseOfTheSourceButEachOnce) {
  ForEachTown([](const mapmaker::tTown& town, const tStreets&) {
    std::set<std::tuple<std::string, int, int>> source;
    std::set<std::string> numbers;
    std::multiset<std::string> found;
    for (const auto& exit : town.exits) {
      source.emplace(exit.number, exit.at.x, exit.at.y);
      numbers.insert(exit.number);
    }
    const auto first = kHighwayIndex.FindFirst();
    for (const auto& highway :
         kHighwayIndex.GetWindow(first.value_or(tNamePosition()), 99, 0).rows) {
      for (const tExitEntry& entry : ListHighwayExits(highway.key)) {
        const tHighwayExit exit = FindExitDetails(entry.reference);
        found.insert(exit.name.ToUtf8());
        EXPECT_TRUE(source.contains({exit.name.ToUtf8(), exit.position.x, exit.position.y}));
      }
    }
    EXPECT_TRUE(std::ranges::equal(found, numbers));
  });
}

SEARCH_TEST(PracticeIsland, LeadsFromAStreetToTheServicesOfAnExit) {
  tSearchBridge& bridge = SearchBridge();
  bridge.RequestHighwayIndexStart();
  EXPECT_FALSE(Answer(bridge.firstHighway));
  LoadFactoryMaps();
  const tMercatorPoint town(tLatLon::Degrees(41.381, -71.33));
  bridge.RequestPlaceAtPosition(town);
  const tMapSearchKey highway = Answer(bridge.nearestHighway).value();
  bridge.RequestHighwayIndexStart();
  bridge.RequestHighwayIndexWindow(Answer(bridge.firstHighway).value(), 1, 0);
  EXPECT_EQ(Answer(bridge.highwayNames).at(0).key, highway);

  bridge.RequestHighwayExit(FindNextExit(town, {}, highway).value().reference);
  const tHighwayExit exit = Answer(bridge.exit);
  EXPECT_EQ(InfoOf(exit.object)->name, "Exit 2");
  EXPECT_EQ(exit.highway, "Port Practice, Ferry");
  const auto gas = std::ranges::find(exit.services, tString("Island Gas"), &tExitService::name);
  ASSERT_NE(gas, exit.services.end());
  EXPECT_THAT(gas->texts, testing::Contains(tString("Propane")));
  bridge.RequestPlaceAtPosition({});
  EXPECT_FALSE(Answer(bridge.nearestHighway));
}

SEARCH_TEST(Towns, OfTheWorldHaveTheNamesOfACard) {
  LoadFactoryMaps();
  UseCityNames("Moscow,Moskau,1\n");
  EXPECT_EQ(NamesOf(FindPlaces({{"Cities"}, "Moskau", true})), tNames{"Moskau"});
}

SEARCH_TEST(Stations, MeetTheOfficialPredictions) {
  std::ifstream official(SHARED_DATA "/tides/official.csv");
  if (!official) GTEST_SKIP() << "no official predictions here";
  LoadFactoryMaps();
  const tSharedHandle sandyHook = StationNamed("Sandy Hook, New Jersey");
  // At 115.6 feet. The map shows what was measured higher up.
  auto deep = MakeRef<tCurrentStationInfo>(
      *InfoOf<tCurrentStationInfo>(StationNamed("Turn Point, Boundary Pass*")));
  deep->source->index = 695;
  const tSharedHandle turnPoint(deep);
  int checked = 0;
  for (std::string line; std::getline(official, line);) {
    tDateTime time;
    double value = 0;
    if (std::sscanf(line.c_str(), "%*[^,],%*d,%d-%d-%dT%d:%dZ,%*[^,],%lf", &time.year, &time.month,
                    &time.day, &time.hour, &time.minute, &value) != 6) {
      continue;
    }
    SCOPED_TRACE(line);
    ++checked;
    if (line.ends_with("ft")) {
      const tTideEvent tide = EventNear(time.ToSeconds(), sandyHook,
                                        &tSearchBridge::RequestTidePrediction, SearchBridge().tide);
      EXPECT_NEAR(tide.metres / 0.3048, value, 0.1);
      EXPECT_EQ(tide.type == tide.High, line.find("high") != line.npos);
    } else {
      const tCurrentEvent current =
          EventNear(time.ToSeconds(), turnPoint, &tSearchBridge::RequestCurrentPrediction,
                    SearchBridge().current);
      EXPECT_NEAR(current.type == current.MaxEbb ? -current.knots : current.knots, value, 0.05);
    }
  }
  EXPECT_GT(checked, 40);
}

SEARCH_TEST(Stations, EveryOneGivesItsDay) {
  LoadFactoryMaps();
  const tTideTime day = 820'000'000;
  int stations = 0, silent = 0;
  for (const tPlaceResult& place : FindPlaces({.group = {"Tides & Currents"}, .most = 10'000})) {
    const bool isTide = InfoOf(place.object)->kind == tMapObjectKind::TideStation;
    SearchBridge().RequestTidePrediction(place.object, day, 48);
    SearchBridge().RequestCurrentPrediction(place.object, day, 48);
    const tTidePayload tide = Answer(SearchBridge().tide);
    const tCurrentPayload current = Answer(SearchBridge().current);
    ASSERT_EQ(std::pair(tide.name.IsEmpty(), current.name.IsEmpty()), std::pair(!isTide, isTide));
    ++stations;
    silent += tide.samples.empty() && current.samples.empty();
  }
  EXPECT_GT(stations, 4500);
  EXPECT_EQ(silent, 0);
}

SEARCH_TEST(Stations, WithoutTheirYearOrTheirRecordGiveOnlyTheirName) {
  constexpr tTideTime kIn2025 = 820'000'000, kIn2068 = 2'147'000'000;
  LoadFactoryMaps();
  const tSharedHandle station = StationNamed("Sandy Hook, New Jersey");
  const auto samplesAt = [&](tTideTime time) {
    const tTidePayload day = PredictTideAtStation(station, time, 48);
    EXPECT_EQ(day.name, "Sandy Hook, New Jersey");
    return day.samples.size();
  };
  EXPECT_EQ(samplesAt(kIn2025), 48u);
  EXPECT_EQ(samplesAt(kIn2068), 0u);
  EXPECT_EQ(samplesAt(-kIn2025), 0u);
  auto cut = MakeRef<tTideStationInfo>(*InfoOf<tTideStationInfo>(station));
  cut->source->index = 99'999;
  EXPECT_THAT(PredictTideAtStation(tSharedHandle(cut), kIn2025, 48).events, IsEmpty());
}
