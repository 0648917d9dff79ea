#include "kernel/idle.h"

#include "kernel/event_flags.h"

namespace {
constinit tEventFlags wanted(1);
constinit tEventFlags ran(1);
}  // namespace

void IdleMain() {
  for (;;) {
    wanted.Wait();
    ran.Set(1);
  }
}

void WaitForIdle() {
  wanted.Set(1);
  ran.Wait();
}
