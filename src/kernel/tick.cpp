#include "kernel/tick.h"

#include <algorithm>
#include <thread>
#include <vector>

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "host/thread.h"
#include "kernel/task.h"

namespace {

constexpr int kStepMs = 5;
// Two passes at a time: being woken costs the PC much more than the passes.
constexpr int kWakeMs = 10;
constexpr int kMostCatchUpMs = 1000;

struct tDuty {
  int order;
  int periodMs;
  std::function<void(int elapsedMs)> run;
  std::int64_t lastRun;
};

std::vector<tDuty>& Duties() {
  static auto& duties = *new std::vector<tDuty>;
  return duties;
}

void TickThread() {
  host::NameThread("Tick");
  host::Clock& clock = host::TheClock();
  for (std::int64_t next = clock.Milliseconds();;) {
    clock.SleepUntil(next + kWakeMs);
    if (clock.Milliseconds() - next > kMostCatchUpMs) next = clock.Milliseconds() - kWakeMs;
    for (int ms = 0; ms < kWakeMs; ms += kStepMs) RunTick(next += kStepMs);
  }
}

}  // namespace

void AddTickDuty(tTickDuty duty, int periodMs, std::function<void(int elapsedMs)> run) {
  tKernelLock lock;
  auto& duties = Duties();
  const auto place = std::ranges::upper_bound(duties, duty, {}, &tDuty::order);
  duties.insert(place, {duty, periodMs, std::move(run), host::TheClock().Milliseconds()});
}

void RunTick(std::int64_t nowMs) {
  std::vector<tDuty> afterwards;
  {
    tInterrupt interrupt;
    for (tDuty& duty : Duties()) {
      const auto elapsed = static_cast<int>(nowMs - duty.lastRun);
      if (elapsed < duty.periodMs) continue;
      duty.lastRun = nowMs;
      duty.order == DeviceSearch ? afterwards.push_back(duty) : duty.run(elapsed);
    }
  }
  for (const tDuty& duty : afterwards) duty.run(duty.periodMs);
}

void StartTick() { std::thread(TickThread).detach(); }
