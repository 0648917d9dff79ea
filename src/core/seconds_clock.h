#pragma once

#include <cstdint>

#include "core/kernel_lock.h"

/** Seconds since 2000, moved on by the tick. For any task and interrupt. */
class tSecondsClock {
 public:
  std::int32_t Seconds() const {
    tKernelLock lock;
    return seconds;
  }
  void Set(std::int32_t now) {
    tKernelLock lock;
    seconds = now;
    milliseconds = 0;
  }
  void AddMilliseconds(std::int32_t n) {
    tKernelLock lock;
    milliseconds += n;
    for (; milliseconds > 1000; milliseconds -= 1000) ++seconds;
  }

 private:
  std::int32_t seconds = 0;
  std::int32_t milliseconds = 0;
};
