#pragma once

#include <array>
#include <optional>

#include "kernel/message.h"

enum class tShellTimer {
  Redraw,
  KeyRepeat,
  Idle,  // no key for a while: windows explain what has the focus
  ZoomInHeld,
  ZoomOutHeld,
  PowerHeld,
  RadarPowerHeld,
  PickBlink,
  ExitHeld,  // does nothing while this runs
  ExitHeldOnPages,
};
constexpr int kShellTimers = 10;

/** The GroupManager's one-shot timers, at most one running of each. A timer that was cancelled or
 *  started again while its mail was on the way is not due. */
class tShellTimers {
 public:
  explicit tShellTimers(const tMailAddress& owner) : owner(owner) { running.fill(kNone); }

  void Start(tShellTimer timer, int delayMs);
  void Cancel(tShellTimer timer);
  bool IsRunning(tShellTimer timer) const { return Of(timer) != kNone; }
  /** The timer that the key of a tTimerMessage stands for, which thereby has ended. */
  std::optional<tShellTimer> TakeDue(std::int16_t key);

 private:
  static constexpr std::int16_t kNone = -1;
  std::int16_t& Of(tShellTimer timer) { return running[static_cast<std::size_t>(timer)]; }
  std::int16_t Of(tShellTimer timer) const { return running[static_cast<std::size_t>(timer)]; }

  const tMailAddress owner;
  std::array<std::int16_t, kShellTimers> running;
  std::int16_t nextKey = 0;
};
