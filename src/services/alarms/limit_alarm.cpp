#include "services/alarms/limit_alarm.h"

#include "host/clock.h"
#include "ui/toolkit/system.h"

void tLimitAlarm::Check(bool& isRaised, bool isBeyond, bool isWellBack, bool isQuiet) {
  constexpr int kMinuteMs = 60000;
  const std::int64_t now = host::TheClock().Milliseconds();
  if (isBeyond && beyondMs == 0) beyondMs = now;  // what was told before a restart is no news
  const bool isBack = isWellBack || now - beyondMs >= kMinuteMs;
  if (isRaised && isBack) End(isRaised);
  if (!isBeyond) return;
  beyondMs = now;
  if (isRaised) return;
  isRaised = true;
  if (!isQuiet) System().RaiseAlarm(id);
}

void tLimitAlarm::End(bool& isRaised) const {
  isRaised = false;
  System().ClearAlarm(id);
}
