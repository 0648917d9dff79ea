#pragma once

#include <cstdint>

#include "ui/toolkit/shell.h"

class tShellTimers;

/** When the next picture is due. Any number of wishes between two pictures cost one picture. */
class tRedrawPlan {
 public:
  explicit tRedrawPlan(tShellTimers& timers) : timers(timers) {}

  /** With many popups open only what must be seen at once is. */
  void Request(tRedraw how, int popups);
  bool IsDue(bool keysWait) const;
  /** Somebody waits for a picture that is not lazy. */
  bool IsPressing() const { return pending && level != tRedraw::Lazy; }
  /** The last picture is so old that an idle unit makes a new one. */
  bool IsStale() const;

  void PictureBegins();
  void PictureIsShown();

 private:
  tShellTimers& timers;
  tRedraw level = tRedraw::Lazy;
  bool pending = false;
  std::int64_t lastPicture = 0;
};
