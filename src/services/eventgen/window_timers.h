#pragma once

#include <cstdint>
#include <vector>

class tWindow;

/** One timer for each window that wants one, counted in ticks of 5 ms. For any task. */
class tWindowTimers {
 public:
  /** kTimerEvent for this window alone after the delay, in place of its last one; 0 cancels. */
  void Set(tWindow& window, int delayMs);
  /** One tick. The caller holds no lock of the services. */
  void Tick();

 private:
  struct tTimer {
    tWindow* window;
    std::int64_t dueTick;
  };

  std::int64_t now = 0;
  std::vector<tTimer> timers;
};
