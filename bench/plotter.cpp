// links: unit test_bench
// What a step of zoom or pan costs on the whole unit, from the key to the finished picture on the
// screen: on the built-in map, and with a full store in view. Ends with 1 when a goal is missed.
// "bench_plotter FILE.png" keeps a picture of the full store.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <random>
#include <semaphore>
#include <thread>

#include "bench/factory_files.h"
#include "bench/picture_file.h"
#include "bench/task_bench.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"

namespace {

using enum tDeviceKey;

const tMercatorPoint kHome(tLatLon::Degrees(41.48, -71.33));
constexpr int kStoreRadius = 20000;  // map metres

std::counting_semaphore<> frames{0};

double ProcessorMs() { return 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

void Press(tDeviceKey key) {
  MoveDeviceKey(key, tKeyMove::Down);
  bench::Wait(5);
  MoveDeviceKey(key, tKeyMove::Up);
  bench::Wait(30);
}

void Look(double metres) {
  bench::Run([=] {
    tMapViewState view;
    view.centre = view.cursor = kHome;
    view.cursorActive = true;
    view.range = metres;
    kMapViewState.Save(view);
    tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  });
  bench::Wait(300);
}

/** Tells median and worst; false when the worst is beyond the goal. */
bool Report(const char* what, std::vector<double> ms, double goal) {
  std::ranges::sort(ms);
  std::printf("%s: median %.1f ms, longest %.1f ms (goal %.0f)\n", what, ms[ms.size() / 2],
              ms.back(), goal);
  return ms.back() < goal;
}

std::vector<double> Zooms(double fromMetres, int steps) {
  Look(fromMetres);
  std::vector<double> ms;
  while (steps-- > 0) {
    const double before = ProcessorMs();
    Press(ZoomIn);
    ms.push_back(ProcessorMs() - before);
  }
  return ms;
}

/** The repeats of a held arrow at which the map has moved on. */
std::vector<double> Pans(double metres) {
  Look(metres);
  std::vector<double> ms;
  tMercatorPoint centre = kHome;
  for (const tDeviceKey key : {Left, Right, Right, Left}) {
    MoveDeviceKey(key, tKeyMove::Down);
    for (bool hasMoved = false; !hasMoved;) {
      const double before = ProcessorMs();
      bench::Wait(50);
      const double took = ProcessorMs() - before;
      bench::Run([&] { hasMoved = std::exchange(centre, kMapViewState.Load().centre) != centre; });
      if (hasMoved) ms.push_back(took);
    }
    MoveDeviceKey(key, tKeyMove::Up);
    bench::Wait(50);
  }
  return ms;
}

/** Real time from an arrow to its frame, while the picture of a zoom step is being drawn. */
std::vector<double> KeysWhileDrawing(double metres) {
  using tClock = std::chrono::steady_clock;
  Look(metres);
  std::vector<double> ms;
  for (int i = 0; i < 20; ++i) {
    const tDeviceKey zoom = i % 2 ? ZoomIn : ZoomOut;
    MoveDeviceKey(zoom, tKeyMove::Down);
    bench::Wait(5);
    MoveDeviceKey(zoom, tKeyMove::Up);
    std::this_thread::sleep_for(std::chrono::milliseconds(3 + i));
    while (frames.try_acquire()) {
    }
    const auto start = tClock::now();
    MoveDeviceKey(Right, tKeyMove::Down);
    frames.try_acquire_for(std::chrono::seconds(1));
    ms.push_back(std::chrono::duration<double, std::milli>(tClock::now() - start).count());
    MoveDeviceKey(Right, tKeyMove::Up);
    bench::Wait(100);
  }
  return ms;
}

/** Trails that wander about home, a point for every hundred metres. Gives how many fit. */
int FillStore() {
  const tDataStorageProxy store;
  std::mt19937 random(1);
  std::uniform_int_distribution<int> anywhere(-kStoreRadius, kStoreRadius);
  const auto somewhere = [&] {
    return tMercatorPoint(kHome.y + anywhere(random), kHome.x + anywhere(random));
  };
  tWaypoint waypoint;
  int id = 0;
  do {
    waypoint.name = "WPT " + std::to_string(id);
    waypoint.position = somewhere();
  } while (store->AddWaypoint(waypoint, id) == kStored);

  int trails = 0;
  for (; store->AddTrail(id) == kStored; ++trails) {
    tTrailPoints track;
    tMercatorPoint at = somewhere();
    double course = 0;
    while (track.Count() < tTrailList::kPointLimit) {
      const int north = kHome.y - at.y, east = kHome.x - at.x;
      course += 0.5 * anywhere(random) / kStoreRadius;
      if (std::hypot(north, east) > kStoreRadius) course = std::atan2(east, north);
      at.y += static_cast<int>(100 * std::cos(course));
      at.x += static_cast<int>(100 * std::sin(course));
      track.Append(at, true);
    }
    store->SetTrailMaxPoints(id, tTrailList::kPointLimit);
    if (store->AppendTrailPoints(id, track) == kStored && store->SaveTrail(id) == kStored) continue;
    store->DeleteTrail(id);
    break;
  }
  return trails;
}

void CloseBoxes() {
  bench::Wait(5000);
  for (int i = 0; i < 5 && ShownGroup().popups > 0; ++i) Press(Exit), bench::Wait(300);
}

}  // namespace

int main(int count, char** words) {
  std::string folder = std::filesystem::temp_directory_path() / "bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder + "/Mareva-10D");
  WatchFrames([] { frames.release(); });
  bench::Boot(TaskTable(), PrepareUnit);
  CloseBoxes();

  bool isMet = Report("zoom", Zooms(4800000, 34), 50);
  isMet &= Report("pan", Pans(1600000), 50);

  bench::Run([] { std::printf("%d trails of 10,000 points fit\n", FillStore()); });
  CloseBoxes();
  isMet &= Report("zoom, full store", Zooms(640000, 20), 150);
  isMet &= Report("pan, full store", Pans(48000), 150);
  isMet &= Report("key while drawing", KeysWhileDrawing(48000), 30);
  if (count > 1) WritePng(words[1], ShownFrame().data(), kScreenWidth, kScreenHeight, kScreenWidth);

  std::filesystem::remove_all(folder);
  std::fflush(stdout);
  std::_Exit(isMet ? 0 : 1);
}
