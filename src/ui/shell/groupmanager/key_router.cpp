#include "ui/shell/groupmanager/key_router.h"

#include <algorithm>
#include <utility>

#include "core/trace.h"
#include "ui/shell/groupmanager/backlight.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kFirstRepeatMs = 500;
constexpr int kRestingAfterMs = 3000;
constexpr int kZoomHoldMs = 300;  // time for the other zoom key to come down too
constexpr int kPowerHoldMs = 1000;
constexpr int kRadarPowerHoldMs = 2000;  // after the notice that the radar is on

struct tKeyRow {
  tDeviceKey key;
  int press;
};
/** The first of several held keys counts. */
constexpr tKeyRow kKeyRows[] = {
    {tDeviceKey::Up, kUpKey},         {tDeviceKey::Down, kDownKey},
    {tDeviceKey::Left, kLeftKey},     {tDeviceKey::Right, kRightKey},
    {tDeviceKey::Menu, kMenuKey},     {tDeviceKey::Exit, kExitKey},
    {tDeviceKey::Enter, kEntKey},     {tDeviceKey::ZoomOut, kZoomOutKey},
    {tDeviceKey::ZoomIn, kZoomInKey}, {tDeviceKey::Pages, kPagesKey},
    {tDeviceKey::Waypoint, kWptKey},  {tDeviceKey::Power, kPwrKey},
};

int PressCode(tDeviceKey key) { return std::ranges::find(kKeyRows, key, &tKeyRow::key)->press; }

bool IsZoom(tDeviceKey key) { return key == tDeviceKey::ZoomIn || key == tDeviceKey::ZoomOut; }
tDeviceKey OtherZoom(tDeviceKey key) {
  return key == tDeviceKey::ZoomIn ? tDeviceKey::ZoomOut : tDeviceKey::ZoomIn;
}
tShellTimer HoldTimer(tDeviceKey zoom) {
  return zoom == tDeviceKey::ZoomIn ? tShellTimer::ZoomInHeld : tShellTimer::ZoomOutHeld;
}

}  // namespace

bool tKeyRouter::IsAnyHeld() const { return std::ranges::find(held, true) != held.end(); }

bool tKeyRouter::IsExitResting() const {
  const tWindowRecord* target = shell.TargetOf(kExitKey);
  const bool isInDialog = target && target->key.kind == kDialogWindow;
  return shell.timers.IsRunning(tShellTimer::ExitHeld) ||
         (!isInDialog && shell.timers.IsRunning(tShellTimer::ExitHeldOnPages));
}

void tKeyRouter::OnKeyDown(tDeviceKey key) {
  if (key == tDeviceKey::Exit && IsExitResting()) return;
  if (resting) shell.RequestRedraw(tRedraw::Now);
  resting = false;
  shell.timers.Cancel(tShellTimer::Idle);

  if (!IsAnyHeld()) leading = key;
  Held(key) = true;
  if (key == tDeviceKey::Power) PowerDown();
  if (key == tDeviceKey::Pages) ClearTrace();
  if (shell.pages.Count() == 0) return;

  System().KeyClick();
  shell.ClosePassingNotices(PressCode(key));
  if (IsZoom(key) && !shell.IsKeyTestMode()) {
    ZoomDown(key);
  } else {
    Press(key);
  }
}

void tKeyRouter::OnKeyUp(tDeviceKey key) {
  if (!std::exchange(Held(key), false)) return;  // the unit has switched itself off meanwhile
  if (key == tDeviceKey::Power) PowerUp();
  if (IsZoom(key) && bothZoom) {
    if (!Held(OtherZoom(key))) {
      bothZoom = false;
      if (!shell.picker.HasKeys()) shell.Deliver(KeyUp(kBothZoomKeys));
    }
  } else {
    if (IsZoom(key)) {
      // Short presses show only now that no second zoom key came.
      shell.timers.Cancel(HoldTimer(key));
      RoutePress(key);
    }
    RouteRelease(key);
  }
  FollowHeldKey();
}

void tKeyRouter::ZoomDown(tDeviceKey key) {
  if (!Held(OtherZoom(key))) return shell.timers.Start(HoldTimer(key), kZoomHoldMs);
  shell.timers.Cancel(HoldTimer(OtherZoom(key)));
  bothZoom = true;
  if (shell.IsInFactoryTest()) return shell.EraseUnit();
  if (!shell.picker.HasKeys()) shell.Deliver(kBothZoomKeys);
}

void tKeyRouter::Press(tDeviceKey key) {
  const int code = PressCode(key);
  Receiver(key) = shell.ReceiverOf(code);
  const tWindowRecord* target = shell.TargetOf(code);
  if (!target) return;
  if (!pressed) StartRepeat(target->RepeatOf(static_cast<int>(key)));
  pressed = true;
  if (target->takesAllKeys || key == leading) shell.Route(code);
}

void tKeyRouter::RoutePress(tDeviceKey key) {
  Receiver(key) = shell.ReceiverOf(PressCode(key));
  shell.Route(PressCode(key));
}

void tKeyRouter::RouteRelease(tDeviceKey key) {
  const int code = KeyUp(PressCode(key));
  const tRef<tWindow> wentDownIn = std::exchange(Receiver(key), nullptr);
  if (wentDownIn == shell.ReceiverOf(code)) shell.Route(code);
}

void tKeyRouter::FollowHeldKey() {
  for (const tKeyRow& row : kKeyRows) {
    if (!Held(row.key)) continue;
    leading = row.key;
    const tWindowRecord* target = shell.TargetOf(row.press);
    if (target && target->takesAllKeys) RoutePress(row.key);
    return;
  }
  pressed = false;
  shell.timers.Cancel(tShellTimer::KeyRepeat);
  if (shell.HasPopupHelp()) shell.timers.Start(tShellTimer::Idle, kRestingAfterMs);
}

void tKeyRouter::StartRepeat(int periodMs) {
  if (periodMs == 0) return;
  repeatMs = periodMs;
  shell.timers.Start(tShellTimer::KeyRepeat, kFirstRepeatMs);
}

void tKeyRouter::Repeat() {
  // Each press may bring another window to the front, which has repeats of its own.
  const auto routed = [this](tDeviceKey key) {
    const tWindowRecord* target = shell.TargetOf(PressCode(key));
    if (!Held(key) || !target || target->RepeatOf(static_cast<int>(key)) != repeatMs) return false;
    RoutePress(key);
    return true;
  };
  bool any = false;
  const tWindowRecord* target = shell.TargetOf(PressCode(leading));
  if (target && target->takesAllKeys) {
    for (const tKeyRow& row : kKeyRows) any |= routed(row.key);
  } else {
    any = routed(leading);
  }
  if (any) shell.timers.Start(tShellTimer::KeyRepeat, repeatMs);
}

void tKeyRouter::PowerDown() {
  shell.timers.Start(
      System().IsRadarPresent() ? tShellTimer::RadarPowerHeld : tShellTimer::PowerHeld,
      kPowerHoldMs);
}

void tKeyRouter::PowerUp() {
  shell.timers.Cancel(tShellTimer::PowerHeld);
  shell.timers.Cancel(tShellTimer::RadarPowerHeld);
  if (std::exchange(radarNotice, false) || wantsPowerOff) return;
  StepBacklight(shell.IsInFactoryTest());
  // Only those that show the brightness: others would forget what the user has chosen in them.
  if (const tWindowRecord* page = shell.pages.Find(kHardwareTestPage)) page->Send(kDataChanged);
  if (const tWindowRecord* dialog = shell.popups.Find(kScreenDialog)) dialog->Send(kDataChanged);
  shell.RequestRedraw(tRedraw::Now);
}

void tKeyRouter::OnTimer(tShellTimer timer) {
  switch (timer) {
    case tShellTimer::ZoomInHeld:
      return Press(tDeviceKey::ZoomIn);
    case tShellTimer::ZoomOutHeld:
      return Press(tDeviceKey::ZoomOut);
    case tShellTimer::KeyRepeat:
      shell.timers.Cancel(tShellTimer::Idle);
      return Repeat();
    case tShellTimer::PowerHeld:
      wantsPowerOff = true;
      return;
    case tShellTimer::RadarPowerHeld:
      radarNotice = true;
      shell.OpenWindow(kRadarPowerDialog);
      return shell.timers.Start(tShellTimer::PowerHeld, kRadarPowerHoldMs);
    case tShellTimer::Idle:
      if (shell.picker.IsOn()) return;
      resting = true;
      return shell.RequestRedraw(tRedraw::Now);
    default:
      return;
  }
}
