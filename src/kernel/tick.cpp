#include "kernel/tick.h"

#include <algorithm>
#include <optional>
#include <thread>
#include <vector>

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "host/thread.h"
#include "kernel/task.h"

namespace {

constexpr int kStepMs = 5;
constexpr int kShortestSleepMs = 10;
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

// Under the kernel lock.
std::optional<std::int64_t> threadsPassMs;  // the last
int hurriedForMs = 0;
std::int64_t wantedInMs = kRestingBeatMs;  // from the last pass

/** When to wake again after the pass of that time. */
std::int64_t NextWake(std::int64_t lastMs) {
  tKernelLock lock;
  const std::int64_t toBeat = kRestingBeatMs - lastMs % kRestingBeatMs;
  const std::int64_t toTimer = (wantedInMs + kStepMs - 1) / kStepMs * kStepMs;
  const std::int64_t sleep = hurriedForMs > 0 ? 0 : std::min(toBeat, toTimer);
  return lastMs + std::max<std::int64_t>(sleep, kShortestSleepMs);
}

void RunPass(std::int64_t nowMs) {
  {
    tKernelLock lock;
    threadsPassMs = nowMs;
    hurriedForMs = std::max(hurriedForMs - kStepMs, 0);
    wantedInMs = kRestingBeatMs;
  }
  RunTick(nowMs);
}

void TickThread() {
  host::NameThread("Tick");
  host::Clock& clock = host::TheClock();
  const auto now = [&] { return clock.Milliseconds() / kStepMs * kStepMs; };
  for (std::int64_t last = now();;) {
    clock.SleepUntil(NextWake(last));
    const std::int64_t until = now();
    if (until - last > kMostCatchUpMs) last = until - kStepMs;
    while (last < until) RunPass(last += kStepMs);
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
      // After weeks of sleep the next passes tell the rest.
      constexpr std::int64_t kDayMs = 86'400'000;
      const auto elapsed = static_cast<int>(std::min(nowMs - duty.lastRun, kDayMs));
      if (elapsed < duty.periodMs) continue;
      duty.lastRun += elapsed;
      duty.order == DeviceSearch ? afterwards.push_back(duty) : duty.run(elapsed);
    }
  }
  for (const tDuty& duty : afterwards) duty.run(duty.periodMs);
}

void HurryTick() {
  tKernelLock lock;
  hurriedForMs = 2 * kRestingBeatMs;
}

void WantTickIn(std::int64_t ms) {
  tKernelLock lock;
  wantedInMs = std::min(wantedInMs, ms);
}

int TickLagMs() {
  tKernelLock lock;
  if (!threadsPassMs) return 0;
  const std::int64_t lag = host::TheClock().Milliseconds() - *threadsPassMs;
  return static_cast<int>(std::min<std::int64_t>(lag, kRestingBeatMs)) / kStepMs * kStepMs;
}

void StartTick() { std::thread(TickThread).detach(); }
