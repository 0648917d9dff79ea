#include "ui/shell/groupmanager/shell_timers.h"

#include <algorithm>
#include <limits>

#include "ui/toolkit/system.h"

void tShellTimers::Start(tShellTimer timer, int delayMs) {
  Cancel(timer);
  Of(timer) = nextKey;
  nextKey = nextKey == std::numeric_limits<std::int16_t>::max()
                ? std::int16_t{0}
                : static_cast<std::int16_t>(nextKey + 1);
  System().StartTimer(delayMs, Of(timer), owner);
}

void tShellTimers::Cancel(tShellTimer timer) {
  if (!IsRunning(timer)) return;
  System().CancelTimer(Of(timer), owner);
  Of(timer) = kNone;
}

std::optional<tShellTimer> tShellTimers::TakeDue(std::int16_t key) {
  const auto due = std::ranges::find(running, key);
  if (key == kNone || due == running.end()) return std::nullopt;
  *due = kNone;
  return static_cast<tShellTimer>(due - running.begin());
}
