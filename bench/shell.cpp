// links: unit
// How long a user waits: from the program's start to the first picture, and from a key to the
// picture that answers it. Ends with 1 when it is too long to feel immediate.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <semaphore>
#include <thread>
#include <vector>

#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/start.h"
#include "kernel/task.h"
#include "kernel/tick.h"

namespace {

using tClock = std::chrono::steady_clock;
constexpr double kLongestStartMs = 1000;
constexpr double kLongestAnswerMs = 30;

std::binary_semaphore picture{0};

double MillisecondsSince(tClock::time_point start) {
  return std::chrono::duration<double, std::milli>(tClock::now() - start).count();
}

double Press(tDeviceKey key) {
  std::this_thread::sleep_for(std::chrono::milliseconds(60));
  while (picture.try_acquire()) {
  }
  const auto start = tClock::now();
  MoveDeviceKey(key, tKeyMove::Down);
  picture.try_acquire_for(std::chrono::seconds(1));
  const double answer = MillisecondsSince(start);
  MoveDeviceKey(key, tKeyMove::Up);
  return answer;
}

double ProcessorSeconds() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

}  // namespace

int main() {
  const auto start = tClock::now();
  std::string folder = std::filesystem::temp_directory_path() / "bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  SetProgramPath(folder + "/Mareva-10D");
  TakeLongestRun();
  WatchFrames([] { picture.release(); });
  PrepareUnit();
  StartKernel(TaskTable());
  StartTick();
  picture.acquire();
  const double starting = MillisecondsSince(start);

  Press(tDeviceKey::Exit);   // the choice of the language
  Press(tDeviceKey::Pages);  // up opens the selector
  std::vector<double> answers;
  for (int i = 0; i < 100; ++i)
    answers.push_back(Press(i % 8 == 7 ? tDeviceKey::Right : tDeviceKey::Down));
  std::ranges::sort(answers);

  Press(tDeviceKey::Exit);
  std::this_thread::sleep_for(std::chrono::seconds(1));
  const double before = ProcessorSeconds();
  std::this_thread::sleep_for(std::chrono::seconds(5));
  const double atRest = (ProcessorSeconds() - before) / 5;

  std::printf("start to first picture: %.0f ms\n", starting);
  std::printf("key to picture: median %.1f ms, longest %.1f ms\n", answers[50], answers.back());
  std::printf("processor while nothing changes: %.2f %%\n", atRest * 100);
  const tLongestRun longest = TakeLongestRun();
  std::printf("longest run without a safe point: %d us (%s)\n", longest.microseconds,
              longest.task.c_str());
  std::filesystem::remove_all(folder);
  std::fflush(stdout);
  std::_Exit(starting < kLongestStartMs && answers.back() < kLongestAnswerMs ? 0 : 1);
}
