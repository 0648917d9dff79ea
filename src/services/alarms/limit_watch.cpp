#include "services/alarms/limit_watch.h"

#include "host/clock.h"

bool tLimitWatch::IsBack(bool isBeyond, bool isWellBack) {
  constexpr int kMinuteMs = 60000;
  const std::int64_t now = host::TheClock().Milliseconds();
  if (isBeyond && beyondMs == 0) beyondMs = now;  // what was told before a restart is no news
  const bool isOver = now - beyondMs >= kMinuteMs;
  if (isBeyond) beyondMs = now;
  return isWellBack || isOver;
}
