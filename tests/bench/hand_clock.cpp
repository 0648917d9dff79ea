#include "bench/hand_clock.h"

#include <chrono>

std::int64_t tHandClock::UtcSeconds() {
  using namespace std::chrono;
  constexpr seconds kStart =
      sys_days{year{2008} / 6 / 15} - sys_days{year{2000} / 1 / 1} + hours(12);
  return kStart.count() + now / 1000;
}

void tHandClock::SleepUntil(std::int64_t milliseconds) {
  for (std::int64_t seen = now; seen < milliseconds; seen = now) now.wait(seen);
}

void tHandClock::Turn(int ms) {
  now += ms;
  now.notify_all();
}
