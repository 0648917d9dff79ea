#include "kernel/idle.h"

#include <atomic>

#include "kernel/event_flags.h"
#include "kernel/scheduler.h"

namespace {
std::atomic<bool> idleRan{false};
std::atomic<bool> someoneWaits{false};
constinit tEventFlags idle(1);
}  // namespace

void IdleMain() {
  for (;;) {
    idleRan = true;
    if (someoneWaits.exchange(false)) idle.Set(1);
    scheduler::Halt();
  }
}

bool TakeIdleRan() { return idleRan.exchange(false); }

void WaitForIdle() {
  someoneWaits = true;
  idle.Wait();
}
