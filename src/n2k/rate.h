#pragma once

#include <cstdint>

/** How fast a counter grows. */
class tRate {
 public:
  /** Per second, since the last call; the last answer again when no time has passed. */
  int Measure(std::int64_t count, std::int64_t nowMs) {
    if (nowMs <= lastMs) return rate;
    rate = static_cast<int>((count - lastCount) * 1000 / (nowMs - lastMs));
    lastCount = count;
    lastMs = nowMs;
    return rate;
  }

 private:
  std::int64_t lastCount = 0;
  std::int64_t lastMs = 0;
  int rate = 0;
};
