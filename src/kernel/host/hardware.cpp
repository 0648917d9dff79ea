#include "kernel/host/hardware.h"

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "kernel/task.h"

void DelayMicroseconds(std::uint32_t us) {
  constexpr int kSleepStepMs = 100;
  const int ms = static_cast<int>((us + 999ULL) / 1000);
  if (ms >= kSleepStepMs) TaskSleep(ms);
  host::Clock& clock = host::TheClock();
  for (int rest = ms % kSleepStepMs; rest > 0; --rest) {
    clock.SleepUntil(clock.Milliseconds() + 1);
    KernelSafePoint();
  }
}
