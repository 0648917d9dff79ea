// links: unit test_bench
// What a key costs in the find screens of the whole unit, up to the finished picture: among 1,000
// waypoints, and among all names of the built-in maps. Ends with 1 when the goal is missed.

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <random>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "core/text/number_text.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tDeviceKey;
using tKeys = std::vector<tDeviceKey>;

constexpr double kGoalMs = 30;

/** Processor time of the slowest. */
double Press(const tKeys& keys) {
  double longest = 0;
  for (const tDeviceKey key : keys) {
    const std::clock_t before = std::clock();
    MoveDeviceKey(key, tKeyMove::Down);
    bench::Wait(5);
    MoveDeviceKey(key, tKeyMove::Up);
    bench::Wait(30);
    longest =
        std::max(longest, 1000.0 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC);
  }
  return longest;
}

void FillStore() {
  const tMercatorPoint home(tLatLon::Degrees(41.48, -71.33));
  std::mt19937 random(1);
  std::uniform_int_distribution<int> around(-20000, 20000);
  for (int i = 0, id = 0; i < tWaypointList::kLimit; ++i) {
    tWaypoint waypoint;
    waypoint.position = {home.y + around(random), home.x + around(random)};
    waypoint.name = tString(tUnit(static_cast<char>('A' + i % 26))) + " mark " + IntText(i);
    if (tDataStorageProxy()->AddWaypoint(waypoint, id) != kStored) std::abort();
  }
}

bool Measure(const char* what, const tKeys& way, const tWindowKey& screen) {
  const double opens = Press(way);
  if (ShownGroup().front != screen) std::abort();
  const double turns = screen == kFindByNameDialog ? Press({Up, Up, Up, Right, Up, Up, Enter}) : 0;
  const double scrolls = Press(tKeys(30, Down));
  std::printf("%s: longest key %.1f ms to open, %.1f ms to spell, %.1f ms to scroll (goal %.0f)\n",
              what, opens, turns, scrolls, kGoalMs);
  while (ShownGroup().front == screen) Press({Exit});
  return std::max({opens, turns, scrolls}) < kGoalMs;
}

}  // namespace

int main() {
  std::string folder = std::filesystem::temp_directory_path() / "bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder + "/Mareva-10D");
  bench::Boot(TaskTable(), PrepareUnit);
  for (int box = 0; box < 2; ++box) {
    bench::Wait(5000);
    Press({Exit});
  }
  bench::Run(FillStore);

  bool isMet = Measure("waypoints by name", {Waypoint, Enter, Enter}, kFindByNameDialog);
  isMet &= Measure("nearest waypoints", {Waypoint, Enter, Down, Enter}, kFindByNearestDialog);
  isMet &= Measure("all places by name", {Waypoint, Down, Enter, Enter}, kFindByNameDialog);
  isMet &= Measure("nearest places", {Waypoint, Enter, Down, Enter}, kFindByNearestDialog);

  std::filesystem::remove_all(folder);
  std::fflush(stdout);
  std::_Exit(isMet ? 0 : 1);
}
