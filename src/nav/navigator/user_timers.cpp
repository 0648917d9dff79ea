#include "nav/navigator/user_timers.h"

#include "core/date_time.h"
#include "services/alarms/alarm_id.h"
#include "ui/toolkit/system.h"

bool tUserTimers::IsClockDue(std::int32_t local) const {
  if (!clock.on) return false;
  // Receivers put the clock right, and daylight saving moves it: a moment that was left out counts,
  // but not the days between the PC's clock and a wrong one.
  constexpr int kLongestStep = 3600 + 60;  // an hour, and seconds that got lost
  const int due = (clock.hour * 60 + clock.minute) * 60 + clock.second;
  const int secondsSince = (local % kSecondsPerDay - due + kSecondsPerDay) % kSecondsPerDay;
  const std::int64_t step = std::int64_t{local} - last;
  return secondsSince < (step >= 1 && step <= kLongestStep ? step : 1);
}

void tUserTimers::OnSecond(std::int32_t local) {
  if (IsClockDue(local)) System().RaiseAlarm(kAlarmClockAlarm);
  last = local;

  if (down.running && down.remaining > 0 && --down.remaining == 0 && down.alarmOn) {
    System().RaiseAlarm(kDownTimerAlarm);
  }
  if (up.running && up.elapsed >= 0 && ++up.elapsed == up.alarmAt && up.alarmOn) {
    System().RaiseAlarm(kUpTimerAlarm);
  }
}
