#pragma once

#include <cstdint>

#include "host/clock.h"

/** Adds up time between samples. Set `elapsed` to 0 for the time since the last one. */
struct tStopwatch {
  std::int64_t last = host::TheClock().Milliseconds();
  std::int64_t elapsed = 0;  // milliseconds

  /** The time until now, in microseconds. */
  std::int64_t Sample() {
    const std::int64_t now = host::TheClock().Milliseconds();
    elapsed += now - last;
    last = now;
    return elapsed * 1000;
  }
};
