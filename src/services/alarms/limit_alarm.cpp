#include "services/alarms/limit_alarm.h"

#include <algorithm>

#include "host/clock.h"
#include "ui/toolkit/system.h"

void tLimitAlarm::Check(bool& isRaised, double danger, bool isWellBack, bool isQuiet) {
  constexpr int kMinuteMs = 60000;
  const std::int64_t now = host::TheClock().Milliseconds();
  std::erase_if(lastMinute, [=](const tValue& value) { return now - value.ms >= kMinuteMs; });
  told = std::min(told, lastMinute.empty() ? 0 : lastMinute.front().danger);
  std::erase_if(lastMinute, [=](const tValue& value) { return value.danger <= danger; });
  lastMinute.push_back({now, danger});

  if (isRaised && (isWellBack || told == 0)) End(isRaised);
  if (!isRaised) told = 0;
  if (danger <= muchWorse * told) return;
  told = danger;
  isRaised = true;
  if (!isQuiet) System().RaiseAlarm(id);
}

void tLimitAlarm::End(bool& isRaised) const {
  isRaised = false;
  System().ClearAlarm(id);
}
