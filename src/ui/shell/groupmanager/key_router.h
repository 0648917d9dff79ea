#pragma once

#include <array>

#include "host/device_key.h"
#include "ui/shell/groupmanager/shell_timers.h"
#include "ui/toolkit/window.h"

class tGroupManager;

/** Makes key events of what the keys of the case do, and sends each to the window that it is for:
 *  repeats while a key is held, both zoom keys as one, light and power by PWR. */
class tKeyRouter {
 public:
  explicit tKeyRouter(tGroupManager& shell) : shell(shell) {}

  void OnKeyDown(tDeviceKey key);
  void OnKeyUp(tDeviceKey key);
  void OnTimer(tShellTimer timer);
  void ReleaseAll() { held.fill(false); }

  /** No key for three seconds: the window in front explains itself. */
  bool IsResting() const { return resting; }
  /** PWR was held long enough. */
  bool WantsPowerOff() const { return wantsPowerOff; }
  void PowerOffBegins() { wantsPowerOff = false; }

 private:
  bool& Held(tDeviceKey key) { return held[static_cast<std::size_t>(key)]; }
  tRef<tWindow>& Receiver(tDeviceKey key) { return receivers[static_cast<std::size_t>(key)]; }
  bool IsAnyHeld() const;
  bool IsExitResting() const;
  void PowerDown();
  void PowerUp();
  void ZoomDown(tDeviceKey key);
  void Press(tDeviceKey key);
  void RoutePress(tDeviceKey key);
  void RouteRelease(tDeviceKey key);
  void StartRepeat(int periodMs);
  void Repeat();
  /** Another key that is still held takes over when one comes up. */
  void FollowHeldKey();

  tGroupManager& shell;
  std::array<bool, kDeviceKeys> held{};
  /** Where each key went down last. Pages act as keys come up, and a key that closed a menu over
   *  them is not theirs. */
  std::array<tRef<tWindow>, kDeviceKeys> receivers;
  /** The held key whose presses count; others only tell that they come up. */
  tDeviceKey leading = tDeviceKey::Up;
  int repeatMs = 0;
  bool pressed = false;  // a press has gone out since all keys were up
  bool bothZoom = false;
  bool resting = false;
  bool radarNotice = false;
  bool wantsPowerOff = false;
};
