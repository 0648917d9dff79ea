#include "services/eventgen/timer_list.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "kernel/mailbox.h"
#include "kernel/tick.h"
#include "ui/toolkit/system.h"

namespace {
constexpr int kShortestPeriodMs = 5;
}

void tTimerList::Start(int delayMs, std::int16_t key, const tMailAddress& owner) {
  Add(std::max(delayMs, 0), {key, owner, 0, std::nullopt});
}

void tTimerList::Cancel(std::int16_t key, const tMailAddress& owner) { Remove(key, owner, false); }

void tTimerList::StartPeriodic(int periodMs, const tMailAddress& owner) {
  const int period = std::max(periodMs, kShortestPeriodMs);
  Add(period, {periodMs, owner, 0, period});
}

void tTimerList::StopPeriodic(int periodMs, const tMailAddress& owner) {
  Remove(periodMs, owner, true);
}

void tTimerList::Add(int ms, const tTimer& timer) {
  tKernelLock lock;
  if (Count() >= kMostTimers) {
    DbgPrintf("Timer %i of %i ms dropped: %i are running", timer.key, ms, kMostTimers);
    return;
  }
  timers.push_back(timer);
  timers.back().dueMs = nowMs + TickLagMs() + ms;
  if (ms < kRestingBeatMs) HurryTick();
}

void tTimerList::Remove(int key, const tMailAddress& owner, bool periodic) {
  tKernelLock lock;
  const auto match = std::ranges::find_if(timers, [&](const tTimer& timer) {
    return timer.key == key && timer.owner == owner && timer.periodMs.has_value() == periodic;
  });
  if (match != timers.end()) timers.erase(match);
}

void tTimerList::Advance(int ms) {
  tKernelLock lock;
  nowMs += ms;
  std::erase_if(timers, [this](tTimer& timer) {
    if (nowMs < timer.dueMs) return false;
    if (!timer.periodMs) {
      Post<tTimerMessage>(timer.owner, static_cast<std::int16_t>(timer.key));
      return true;
    }
    timer.dueMs = nowMs + *timer.periodMs;
    return Post<tPeriodMessage>(timer.owner, *timer.periodMs) == kNoSuchMailbox;
  });
  for (const tTimer& timer : timers) {
    // A slow period may come a little late, since it does so each time alike.
    if (timer.periodMs.value_or(0) < kRestingBeatMs) WantTickIn(timer.dueMs - nowMs);
  }
}

int tTimerList::Count() const {
  tKernelLock lock;
  return static_cast<int>(timers.size());
}
