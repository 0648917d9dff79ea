#include "nav/navigator/user_timers.h"

#include <algorithm>

#include "core/date_time.h"
#include "host/clock.h"
#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"

bool tUserTimers::IsClockDue(std::int32_t local, std::int32_t passed) const {
  if (!clock.on) return false;
  // Receivers put the clock right, and daylight saving moves it: a moment that was left out counts,
  // but not the days between the PC's clock and a wrong one.
  const int longestStep = passed + 3600 + 60;  // an hour, and seconds that got lost
  const int due = (clock.hour * 60 + clock.minute) * 60 + clock.second;
  const int secondsSince = (local % kSecondsPerDay - due + kSecondsPerDay) % kSecondsPerDay;
  const std::int64_t step = std::int64_t{local} - last;
  return secondsSince < (step >= 1 && step <= longestStep ? step : 1);
}

/** Receivers set the clock, and a PC that sleeps tells no seconds. */
std::int32_t tUserTimers::SecondsPassed() {
  constexpr int kSecondMs = 1000;
  const std::int64_t now = host::TheClock().Milliseconds();
  const std::int64_t seconds = (now - countedMs + kSecondMs / 2) / kSecondMs;
  countedMs += seconds * kSecondMs;
  return static_cast<std::int32_t>(seconds);
}

void tUserTimers::OnSecond(std::int32_t local) {
  const std::int32_t passed = SecondsPassed();
  if (IsClockDue(local, passed)) System().RaiseAlarm(kAlarmClockAlarm);
  last = local;

  if (down.running && down.remaining > 0) {
    down.remaining = std::max(down.remaining - passed, 0);
    if (down.remaining == 0 && down.alarmOn) System().RaiseAlarm(kDownTimerAlarm);
  }
  if (up.running && up.elapsed >= 0) {
    const bool wasBefore = up.elapsed < up.alarmAt;
    up.elapsed += passed;
    if (wasBefore && up.elapsed >= up.alarmAt && up.alarmOn) System().RaiseAlarm(kUpTimerAlarm);
  }
}
