#include "bench/hand_clock.h"

#include <algorithm>
#include <chrono>

#include "kernel/task.h"

std::int64_t tHandClock::UtcSeconds() {
  using namespace std::chrono;
  constexpr seconds kStart =
      sys_days{year{2008} / 6 / 15} - sys_days{year{2000} / 1 / 1} + hours(12);
  return kStart.count() + now / 1000;
}

void tHandClock::SleepUntil(std::int64_t milliseconds) {
  // Nobody turns the clock while a task runs.
  if (CurrentTask()) now = std::max<std::int64_t>(now, milliseconds);
  for (std::int64_t seen = now; seen < milliseconds; seen = now) now.wait(seen);
}

void tHandClock::Turn(int ms) {
  now += ms;
  now.notify_all();
}
