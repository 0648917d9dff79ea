// links: unit test_bench
// What a key costs in the screens of the user's own data when the store is full, from the key to
// the finished picture. Ends with 1 when the goal is missed.

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "core/text/number_text.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tDeviceKey;

constexpr double kGoalMs = 30;

/** Processor time of all tasks. */
double Timed(const std::function<void()>& work) {
  const std::clock_t before = std::clock();
  work();
  bench::Wait(30);
  return 1000.0 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
}

double Press(tDeviceKey key) {
  return Timed([key] {
    MoveDeviceKey(key, tKeyMove::Down);
    bench::Wait(5);
    MoveDeviceKey(key, tKeyMove::Up);
  });
}

void FillStore() {
  const tDataStorageProxy store;
  int id = kNoItem;
  for (int i = 0; i < tWaypointList::kLimit; ++i) {
    tWaypoint waypoint;
    waypoint.name = "Mark " + IntText(i * 7 % tWaypointList::kLimit);
    waypoint.position = {5000000 + i * 311, -7900000 + i % 37 * 997};
    store->AddWaypoint(waypoint, id);
  }
  while (store->AddRoute(id) == kStored) {
    store->SetRouteName(id, store->GetDefaultRouteName());
    for (int i = 0; i < tRouteList::kPointLimit; ++i) store->InsertRoutePoint(id, i, id + 9 * i);
  }
  while (store->AddTrail(id) == kStored) store->SetTrailName(id, store->GetDefaultTrailName());
}

struct tStep {
  const char* what;
  tWindowKey opens;  // by its key, first
  std::vector<std::pair<tDeviceKey, int>> keys;
  tWindowKey ends;
};

bool Measure(const tStep& step) {
  std::vector<double> ms;
  if (!step.opens.IsEmpty()) {
    ms.push_back(Timed([&] { bench::Run([&] { Shell().OpenWindow(step.opens); }); }));
  }
  for (const auto& [key, times] : step.keys) {
    for (int i = 0; i < times; ++i) ms.push_back(Press(key));
  }
  std::ranges::sort(ms);
  const bool isThere = ShownGroup().front == step.ends;
  std::printf("%s: median %.1f ms, longest %.1f ms (goal %.0f)%s\n", step.what, ms[ms.size() / 2],
              ms.back(), kGoalMs, isThere ? "" : ", but in another window");
  return isThere && ms.back() < kGoalMs;
}

}  // namespace

int main() {
  std::string folder = std::filesystem::temp_directory_path() / "bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder + "/Mareva-10D");
  bench::Boot(TaskTable(), PrepareUnit);
  bench::Wait(3000);
  for (int box = 0; box < 2; ++box) Press(Exit), bench::Wait(300);
  bench::Run(FillStore);
  bench::Wait(1000);

  const tStep steps[] = {
      {"100 routes", kRoutesDialog, {{Down, 99}}, kRoutesDialog},
      {"a route of 100 points", {}, {{Enter, 1}, {Down, 101}}, kEditRouteDialog},
      {"its waypoint", {}, {{Enter, 1}, {Down, 2}, {Enter, 1}}, kWaypointInfoDialog},
      {"editing that", {}, {{Down, 2}, {Enter, 1}, {Down, 2}, {Exit, 1}}, kWaypointInfoDialog},
      {"deleting it from all routes",
       {},
       {{Down, 1}, {Enter, 1}, {Left, 1}, {Enter, 1}},
       kEditRouteDialog},
      {"storing the route", {}, {{Exit, 2}}, kRoutesDialog},
      {"100 trails", kTrailsDialog, {{Down, 100}, {Enter, 1}, {Exit, 1}}, kTrailsDialog},
      {"a new waypoint",
       kNewWaypointDialog,
       {{Left, 1}, {Down, 1}, {Enter, 1}, {Right, 1}, {Enter, 1}},
       kEditWaypointDialog},
  };
  bool isMet = true;
  for (const tStep& step : steps) isMet = Measure(step) && isMet;
  std::fflush(stdout);
  std::filesystem::remove_all(folder);
  std::_Exit(isMet ? 0 : 1);
}
