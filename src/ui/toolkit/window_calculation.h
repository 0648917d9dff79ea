#pragma once

#include "core/ref.h"

class tWindow;

/** Work that takes too long for a key, done by a task of its own: how far a long route still goes,
 * what lies under the cursor. At each wake-up it calls tWindow::Calculate of every window that
 * joined in, again and again as long as one says that there is more to do. */
class tWindowCalculation {
 public:
  /** The window takes part from now on, until it leaves the screen at the latest. */
  static void Join(const tRef<tWindow>& window);
  static void Withdraw(const tWindow& window);
  /** For any task. */
  static void Wake();
};

/** The task's row of the task table. */
void WindowCalculationMain();
