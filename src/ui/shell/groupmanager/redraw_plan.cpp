#include "ui/shell/groupmanager/redraw_plan.h"

#include <algorithm>

#include "host/clock.h"
#include "ui/shell/groupmanager/shell_timers.h"

namespace {
constexpr int kLazyMs = 200;
constexpr int kStaleMs = 2000;
constexpr int kManyPopups = 4;
}  // namespace

void tRedrawPlan::Request(tRedraw how, int popups) {
  if (how == tRedraw::Soon && popups >= kManyPopups) how = tRedraw::Lazy;
  level = std::max(level, how);
  pending = true;
  if (level == tRedraw::Lazy && !timers.IsRunning(tShellTimer::Redraw)) {
    timers.Start(tShellTimer::Redraw, kLazyMs);
  }
}

bool tRedrawPlan::IsDue(bool keysWait) const {
  return pending && (level == tRedraw::Now || (level == tRedraw::Soon && !keysWait));
}

bool tRedrawPlan::IsStale() const {
  return level == tRedraw::Lazy && host::TheClock().Milliseconds() - lastPicture >= kStaleMs;
}

void tRedrawPlan::PictureBegins() { lastPicture = host::TheClock().Milliseconds(); }

void tRedrawPlan::PictureIsShown() {
  level = tRedraw::Lazy;
  pending = false;
  timers.Cancel(tShellTimer::Redraw);
}
