#pragma once

#include <cstdint>

namespace host {

/** The one place where time enters. Tests put a clock of their own here and turn it by hand. */
class Clock {
 public:
  virtual ~Clock() = default;
  /** Monotonic milliseconds. */
  virtual std::int64_t Milliseconds() = 0;
  /** Seconds since 2000-01-01 00:00 UTC. */
  virtual std::int64_t UtcSeconds() = 0;
  /** Seconds that local time is ahead of UTC at such a moment, by the daylight saving of that day. */
  virtual std::int32_t ZoneOffset(std::int64_t utcSeconds) = 0;
  /** Returns when `Milliseconds` has reached the time given. */
  virtual void SleepUntil(std::int64_t milliseconds) = 0;
};

Clock& TheClock();
/** Null puts the PC's own clock back. */
void SetClock(Clock* clock);

}  // namespace host
