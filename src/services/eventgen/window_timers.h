#pragma once

#include <cstdint>
#include <vector>

class tWindow;

/** One timer for each window that wants one. For any task and interrupt. */
class tWindowTimers {
 public:
  /** kTimerEvent for this window alone after the delay, in place of its last one; 0 cancels. */
  void Set(tWindow& window, int delayMs);

  /** Time has passed. True when a window is due. */
  bool Advance(int ms);
  /** Wakes the windows that are due. The caller holds no lock of the services. */
  void Serve();

 private:
  struct tTimer {
    tWindow* window;
    std::int64_t dueMs;
  };

  std::int64_t nowMs = 0;
  std::vector<tTimer> timers;
};
