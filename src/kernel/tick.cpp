#include "kernel/tick.h"

#include <algorithm>
#include <thread>
#include <utility>
#include <vector>

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "host/thread.h"
#include "kernel/task.h"

namespace {

constexpr int kStepMs = 5;
constexpr int kShortestSleepMs = 10;
/** The periods of all that a user can watch moving are multiples of it. */
constexpr int kRestingBeatMs = 25;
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

// What the duties have asked for; under the kernel lock.
bool isHurried = false;
std::int64_t wantedInMs = kRestingBeatMs;  // from the last pass

/** When to wake again after the pass of that time. */
std::int64_t NextWake(std::int64_t lastMs) {
  tKernelLock lock;
  const std::int64_t toBeat = kRestingBeatMs - lastMs % kRestingBeatMs;
  const std::int64_t toTimer = (wantedInMs + kStepMs - 1) / kStepMs * kStepMs;
  const std::int64_t sleep = std::exchange(isHurried, false) ? 0 : std::min(toBeat, toTimer);
  return lastMs + std::max<std::int64_t>(sleep, kShortestSleepMs);
}

void TickThread() {
  host::NameThread("Tick");
  host::Clock& clock = host::TheClock();
  const auto now = [&] { return clock.Milliseconds() / kStepMs * kStepMs; };
  for (std::int64_t last = now();;) {
    clock.SleepUntil(NextWake(last));
    const std::int64_t until = now();
    if (until - last > kMostCatchUpMs) last = until - kStepMs;
    while (last < until) RunTick(last += kStepMs);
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
    wantedInMs = kRestingBeatMs;
    for (tDuty& duty : Duties()) {
      const auto elapsed = static_cast<int>(nowMs - duty.lastRun);
      if (elapsed < duty.periodMs) continue;
      duty.lastRun = nowMs;
      duty.order == DeviceSearch ? afterwards.push_back(duty) : duty.run(elapsed);
    }
  }
  for (const tDuty& duty : afterwards) duty.run(duty.periodMs);
}

void HurryTick() {
  tKernelLock lock;
  isHurried = true;
}

void WantTickIn(std::int64_t ms) {
  tKernelLock lock;
  wantedInMs = std::min(wantedInMs, ms);
}

void StartTick() { std::thread(TickThread).detach(); }
