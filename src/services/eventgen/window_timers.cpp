#include "services/eventgen/window_timers.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "kernel/tick.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"

void tWindowTimers::Set(tWindow& window, int delayMs) {
  tKernelLock lock;
  std::erase_if(timers, [&](const tTimer& timer) { return timer.window == &window; });
  if (delayMs <= 0) return;
  timers.push_back({&window, nowMs + TickLagMs() + delayMs});
  if (delayMs < kRestingBeatMs) HurryTick();
}

bool tWindowTimers::Advance(int ms) {
  tKernelLock lock;
  nowMs += ms;
  for (const tTimer& timer : timers) WantTickIn(timer.dueMs - nowMs);
  return std::ranges::any_of(timers, [&](const tTimer& timer) { return timer.dueMs <= nowMs; });
}

void tWindowTimers::Serve() {
  std::vector<tRef<tWindow>> due;
  {
    tKernelLock lock;
    std::erase_if(timers, [&](const tTimer& timer) {
      if (timer.dueMs > nowMs) return false;
      due.push_back(tRef<tWindow>::IfHeld(timer.window));
      return true;
    });
  }
  for (const auto& window : due) {
    if (window && window->DeliverEvent(kTimerEvent)) Shell().RequestRedraw(*window, tRedraw::Soon);
  }
}
