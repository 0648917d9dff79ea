// links: userdata
#include <cmath>
#include <map>
#include <mutex>
#include <random>

#include "core/checksum.h"
#include "pairs.h"
#include "userdata/data_storage.h"
#include "userdata/user_data_file.h"

namespace {

/** Everything that a store takes, as a recorder would have kept it. */
tUserData FullStore() {
  tUserData data;
  std::mt19937 random;
  std::normal_distribution<double> noise;
  for (int i = 0; i < 1000; ++i) {
    tWaypoint& waypoint = data.waypoints.emplace_back();
    waypoint.name = "WPT " + std::to_string(i);
    waypoint.position = {i, -i};
  }
  for (int i = 0; i < 100; ++i) {
    tUserData::tTrail& trail = data.trails.emplace_back();
    trail.name = "Trail " + std::to_string(i);
    trail.maxPoints = 10000;
    double y = 0, x = 0, course = i;
    for (int point = 0; point < 10000; ++point) {
      course += 0.03 * noise(random);
      y += 15 * std::cos(course) + noise(random);
      x += 15 * std::sin(course) + noise(random);
      trail.track.Append({static_cast<int>(y), static_cast<int>(x)}, true);
    }
  }
  return data;
}

struct tUnit {
  tDSStore flash;
  tDataStorage store{flash};
  tUserData data = FullStore();
  tUnit() { AddUserData(store, data); }
};
tUnit& Unit() {
  static tUnit unit;
  return unit;
}

/** A list of waypoints reads them all, in its order, for each picture. */
void ListWaypoints(benchmark::State& state) {
  const tDataStorage& store = Unit().store;
  for (auto _ : state) {
    for (int i = 0; i < store.GetWaypointCount(); ++i) {
      benchmark::DoNotOptimize(store.GetWaypoint(store.GetWaypointAt(i)));
    }
  }
}
BENCHMARK(ListWaypoints)->Name("list 1000 waypoints/ours");

void CopyWaypoints(benchmark::State& state) {
  const tUserData& data = Unit().data;
  for (auto _ : state) {
    for (const tWaypoint& waypoint : data.waypoints) {
      benchmark::DoNotOptimize(std::optional<tWaypoint>(waypoint));
    }
  }
}
BENCHMARK(CopyWaypoints)->Name("list 1000 waypoints/yardstick");

/** As pages do at every picture and services at every fix. */
void WriteSameSetting(benchmark::State& state) {
  tDataStorage& store = Unit().store;
  tMemoryStream setting;
  for (int i = 0; i < 22; ++i) setting.WriteInt32(i);
  for (auto _ : state) {
    store.WriteSetting(29, 0, setting);
    store.SaveSetting(29, 0);
  }
}
BENCHMARK(WriteSameSetting)->Name("write and save an unchanged setting/ours");

void CompareInMap(benchmark::State& state) {
  std::map<std::pair<int, int>, tByteArray> settings;
  const tByteArray bytes(88, 1);
  std::mutex mutex;
  for (int i = 0; i < 100; ++i) settings[{i, 0}] = bytes;
  for (auto _ : state) {
    std::lock_guard lock(mutex);
    benchmark::DoNotOptimize(settings.at({29, 0}) == bytes);
  }
}
BENCHMARK(CompareInMap)->Name("write and save an unchanged setting/yardstick");

void LoadFullFlash(benchmark::State& state) {
  tDSStore& flash = Unit().flash;
  for (auto _ : state) tDataStorage store(flash);
}
BENCHMARK(LoadFullFlash)
    ->Name("start with a million trail points/ours")
    ->Unit(benchmark::kMillisecond);

void CheckFullFlash(benchmark::State& state) {
  const tByteArray image(tFlashImage::kSize, 0x5A);
  for (auto _ : state) benchmark::DoNotOptimize(Crc32(image));
}
BENCHMARK(CheckFullFlash)
    ->Name("start with a million trail points/yardstick")
    ->Unit(benchmark::kMillisecond);

void WriteFile(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(WriteUserDataFile(CopyUserData(Unit().store)));
}
BENCHMARK(WriteFile)->Name("write a full user data file")->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) { return RunPairs(argc, argv); }
