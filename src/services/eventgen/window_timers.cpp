#include "services/eventgen/window_timers.h"

#include "core/kernel_lock.h"
#include "services/eventgen/timer_list.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"

void tWindowTimers::Set(tWindow& window, int delayMs) {
  tKernelLock lock;
  std::erase_if(timers, [&](const tTimer& timer) { return timer.window == &window; });
  if (delayMs > 0) timers.push_back({&window, now + delayMs / tTimerList::kTickMs});
}

void tWindowTimers::Tick() {
  std::vector<tRef<tWindow>> due;
  {
    tKernelLock lock;
    ++now;
    std::erase_if(timers, [&](const tTimer& timer) {
      if (now < timer.dueTick) return false;
      due.push_back(tRef<tWindow>::IfHeld(timer.window));
      return true;
    });
  }
  for (const auto& window : due) {
    if (window && window->DeliverEvent(kTimerEvent)) Shell().RequestRedraw(*window, tRedraw::Soon);
  }
}
