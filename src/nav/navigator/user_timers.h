#pragma once

#include <cstdint>

#include "userdata/settings/timers.h"

/** What the user sets to be reminded. It counts in the seconds of the GPS clock. */
struct tUserTimers {
  tUpTimer up;
  tDownTimer down;
  tAlarmClock clock;

  /** Seconds since 2000 where the user is. */
  void OnSecond(std::int32_t local);

 private:
  bool IsClockDue(std::int32_t local) const;

  std::int32_t last = 0;
};
