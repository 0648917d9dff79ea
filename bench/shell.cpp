// links: unit test_outing
// The whole unit in real time: how long a user waits for the map and for the answer to a key, and
// what the unit takes of the PC, at rest and with everything running. Ends with 1 when a goal is
// missed. "bench_shell times" and "bench_shell safepoints" run one half alone.

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <semaphore>
#include <thread>
#include <vector>

#include "bench/factory_files.h"
#include "bench/outing/cards.h"
#include "bench/outing/outing.h"
#include "host/thread.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/start.h"
#include "kernel/task.h"
#include "kernel/tick.h"
#include "services/eventgen/event_generator.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"

namespace {

using tClock = std::chrono::steady_clock;

constexpr double kLongestStartMs = 1000;
constexpr double kLongestAnswerMs = 30;
constexpr double kMostPercentAtRest = 2;
constexpr double kMostPercentAtWork = 15;
constexpr double kLongestRunMs = 5;
constexpr int kWatchSeconds = 10;

bool missesGoal = false;

void Report(const std::string& what, double value, const char* unit, double goal) {
  std::printf("%s: %.1f %s (goal: under %.0f)%s\n", what.c_str(), value, unit, goal,
              value < goal ? "" : " MISSED");
  missesGoal |= value >= goal;
}

void Sleep(int ms) { std::this_thread::sleep_for(std::chrono::milliseconds(ms)); }

double MillisecondsSince(tClock::time_point start) {
  return std::chrono::duration<double, std::milli>(tClock::now() - start).count();
}

// ---- the unit

std::counting_semaphore<> pictures{0};
std::atomic<bool> isMapPlotted = false;
std::atomic<bool> isMapShown = false;

class tPlotListener : public tWindow {
 public:
  tPlotListener() : tWindow(tWindowOrder{}) { events = {kPlotDoneEvent}; }
  void OnTimer(int) override { isMapPlotted = true; }
};

/** Returns with the first picture that has the whole map on it; gives the milliseconds until then. */
double SwitchOn(const std::string& folder, tPlugs& plugs) {
  const auto start = tClock::now();
  SetProgramPath(folder + "/Mareva-10D");
  plugs.Connect();
  WatchFrames([] {
    isMapShown = isMapPlotted.load();
    pictures.release();
  });
  PrepareUnit();
  const auto listener = MakeRef<tPlotListener>();
  EventGenerator().listeners.Add(*listener);
  StartKernel(TaskTable());
  StartTick();
  while (!isMapShown && pictures.try_acquire_for(std::chrono::seconds(10))) {
  }
  EventGenerator().listeners.Remove(*listener);
  return MillisecondsSince(start);
}

/** Gives the milliseconds until the next picture that differs. */
double Press(tDeviceKey key) {
  Sleep(60 + std::rand() % 40);  // at any moment of the unit's own beat
  while (pictures.try_acquire()) {
  }
  const auto start = tClock::now();
  MoveDeviceKey(key, tKeyMove::Down);
  MoveDeviceKey(key, tKeyMove::Up);  // some keys count only now
  pictures.try_acquire_for(std::chrono::seconds(1));
  return MillisecondsSince(start);
}

void ClosePopups() {
  for (Sleep(300); ShownGroup().popups > 0; Sleep(300)) Press(tDeviceKey::Exit);
}

/** Zooms the map, moves its cursor, walks its menu, and then has the selector open every page for
 *  the first time. Gives the answers in order of their length. */
std::vector<double> PressKeys() {
  using enum tDeviceKey;
  std::vector<double> answers;
  const auto press = [&](tDeviceKey key, int times) {
    while (times-- > 0) answers.push_back(Press(key));
  };
  press(ZoomIn, 4);
  press(ZoomOut, 8);
  press(Down, 10);
  press(Exit, 1);
  press(Menu, 1);
  press(Down, 10);
  press(Exit, 1);
  press(Pages, 1);
  for (int tab = 0; tab < 5; ++tab) {
    press(Down, 6);
    press(Right, 1);
  }
  std::ranges::sort(answers);
  return answers;
}

void CheckOuting(const std::string& missing) {
  if (!missing.empty()) std::printf("NOT everything runs: %s\n", missing.c_str());
  missesGoal |= !missing.empty();
}

// ---- what it takes of the PC

struct tUse {
  double seconds = 0;
  double wakeUps = 0;
};

/** So far, by the names of this program's threads. */
std::map<std::string, tUse> UseOfThreads() {
  std::map<std::string, tUse> uses;
  for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
    std::string name;
    std::getline(std::ifstream(thread.path() / "comm"), name);
    double nanoseconds = 0;
    std::ifstream(thread.path() / "schedstat") >> nanoseconds;
    uses[name].seconds += nanoseconds / 1e9;
    std::ifstream status(thread.path() / "status");
    for (std::string word; status >> word;) {
      if (word == "voluntary_ctxt_switches:" && status >> word)
        uses[name].wakeUps += std::stod(word);
    }
  }
  return uses;
}

/** Lists the threads that work, and gives the unit's share of one core in percent. Beside them runs
 *  one that only sleeps, 10 ms at a time: what being woken costs on this PC. */
double WatchProcessor() {
  const std::jthread yardstick([](std::stop_token stop) {
    host::NameThread("(yardstick)");
    while (!stop.stop_requested()) Sleep(10);
  });
  Sleep(1000);
  auto before = UseOfThreads();
  Sleep(kWatchSeconds * 1000);
  double total = 0;
  for (const auto& [name, use] : UseOfThreads()) {
    const double percent = (use.seconds - before[name].seconds) * 100 / kWatchSeconds;
    const double wakeUps = (use.wakeUps - before[name].wakeUps) / kWatchSeconds;
    if (name == "bench_shell" || wakeUps == 0) continue;
    std::printf("    %-16s %5.2f %% %6.1f wake-ups a second\n", name.c_str(), percent, wakeUps);
    if (name != "(yardstick)") total += percent;
  }
  return total;
}

// ---- the two halves

void MeasureTimes(const std::string& folder, tPlugs& plugs) {
  Report("start to the first map", SwitchOn(folder, plugs), "ms", kLongestStartMs);
  ClosePopups();
  Sleep(3000);
  Report("processor at rest", WatchProcessor(), "%", kMostPercentAtRest);

  auto& outing = *new tOuting(plugs, Sleep);
  CheckOuting(outing.SetOut());
  Report("processor with everything running", WatchProcessor(), "%", kMostPercentAtWork);
  CheckOuting(outing.Missing());
  const std::vector<double> answers = PressKeys();
  Report("key to picture, median", answers[answers.size() / 2], "ms", kLongestAnswerMs);
  Report("key to picture, longest", answers.back(), "ms", kLongestAnswerMs);
}

void ReportLongestRun(const std::string& when) {
  const tLongestRun run = TakeLongestRun();
  const double ms = run.microseconds / 1000.0;
  Report("longest run without a safe point " + when + " (" + run.task + ")", ms, "ms",
         kLongestRunMs);
  if (ms >= kLongestRunMs) std::printf("it ended in\n%s", run.stack.c_str());
}

/** Looking at the clock at every safe point takes more time than all the rest. A virtual PC that is
 *  held up counts that as the task's time: a run is the unit's own when it comes in every try. */
void MeasureSafePoints(const std::string& folder, tPlugs& plugs) {
  TakeLongestRun();
  SwitchOn(folder, plugs);
  ClosePopups();
  ReportLongestRun("at the start");

  auto& outing = *new tOuting(plugs, Sleep);
  CheckOuting(outing.SetOut());
  Sleep(kWatchSeconds * 1000);
  PressKeys();
  ReportLongestRun("with everything running");
}

/** A unit starts once in the life of a process, so each half has its own. */
bool MeetsGoals(void (*measure)(const std::string&, tPlugs&)) {
  std::string folder = std::filesystem::temp_directory_path() / "bench-XXXXXX";
  if (!mkdtemp(folder.data())) return false;
  bench::AddFactoryFiles(folder);
  int status = 1;
  if (MakeCard(folder + "/card.img", 256)) {
    if (fork() == 0) {
      measure(folder, *new tPlugs);
      std::fflush(stdout);
      std::_Exit(missesGoal);
    }
    wait(&status);
  }
  std::filesystem::remove_all(folder);
  return status == 0;
}

}  // namespace

int main(int argc, char** argv) {
  const std::string only = argc > 1 ? argv[1] : "";
  bool isGood = true;
  if (only != "safepoints") isGood &= MeetsGoals(MeasureTimes);
  if (only != "times") isGood &= MeetsGoals(MeasureSafePoints);
  return isGood ? 0 : 1;
}
