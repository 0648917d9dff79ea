#pragma once

#include <cstdint>

#include "host/clock.h"
#include "userdata/settings/timers.h"

/** What the user sets to be reminded. The timers count the time that passes,
 *  whatever the clock does. */
struct tUserTimers {
  tUpTimer up;
  tDownTimer down;
  tAlarmClock clock;

  /** Seconds since 2000 where the user is. */
  void OnSecond(std::int32_t local);

 private:
  bool IsClockDue(std::int32_t local, std::int32_t passed) const;
  std::int32_t SecondsPassed();

  std::int32_t last = 0;
  std::int64_t countedMs = host::TheClock().Milliseconds();
};
