// links: bench_maps test_bench
#include "bench/factory_files.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/database/search/object_search.h"
#include "map/database/station_state.h"
#include "pairs.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

/** Stations of the built-in map, each read from its file: a day for the screens, and what the symbols
 *  of a hundred of them need for one picture of the map. */
namespace {

using tStations = std::vector<tAT5StationSource>;

constexpr int kYear = 2026, kSamples = 332;
constexpr tTideTime kNoon = 9657 * 86400 + 43200;

tStations HundredNear(const tLatLon& place, tMapObjectKind kind) {
  tStations stations;
  SearchAllRings({.centre = tMercatorPoint(place),
                  .mostNm = 200,
                  .onResult = [&](const tRef<tAT5InfoRecord>& info) {
                    const auto* station = dynamic_cast<const tStationInfo*>(info.Get());
                    if (station && station->source && info->kind == kind && stations.size() < 100) {
                      stations.push_back(*station->source);
                    }
                    return kWholeWorldNm;
                  }});
  return stations;
}

void Add(const std::string& name, const tStations& stations, auto read, auto now) {
  std::printf("%s: %zu stations\n", name.c_str(), stations.size());
  benchmark::RegisterBenchmark((name + "/day").c_str(), [=](benchmark::State& state) {
    std::size_t next = 0;
    for (auto _ : state) {
      const auto predictor = (stations.at(next++ % stations.size()).*read)(kYear);
      if (predictor.value().PredictDay(kNoon, 0, kSamples).samples.empty()) {
        state.SkipWithError("no prediction");
      }
    }
  })->Unit(benchmark::kMillisecond);
  benchmark::RegisterBenchmark((name + "/picture").c_str(), [=](benchmark::State& state) {
    for (auto _ : state) {
      for (const tAT5StationSource& station : stations) {
        if (!now(station)) state.SkipWithError("no prediction");
      }
    }
  })->Unit(benchmark::kMillisecond);
}

}  // namespace

int main(int argc, char** argv) {
  map_bench::Reset();
  bench::AddFactoryFiles(map_bench::Folder());
  map_bench::Rescan();
  const tLatLon harbour = tLatLon::Degrees(40.7, -74);
  Add("tides", HundredNear(harbour, tMapObjectKind::TideStation),
      &tAT5StationSource::ReadTidePredictor, TideNowAt);
  Add("currents", HundredNear(harbour, tMapObjectKind::CurrentStation),
      &tAT5StationSource::ReadCurrentPredictor, CurrentNowAt);
  return RunPairs(argc, argv);
}
