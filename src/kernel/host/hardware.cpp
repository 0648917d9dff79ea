#include "kernel/host/hardware.h"

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "kernel/task.h"

void DelayMicroseconds(std::uint32_t us) {
  host::Clock& clock = host::TheClock();
  const int ms = static_cast<int>((us + 999ULL) / 1000);
  const std::int64_t end = clock.Milliseconds() + ms;
  TaskSleep(ms);  // ends up to 100 ms early
  for (std::int64_t now; (now = clock.Milliseconds()) < end; KernelSafePoint()) {
    clock.SleepUntil(now + 1);
  }
}
