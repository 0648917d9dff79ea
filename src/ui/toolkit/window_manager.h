#pragma once

#include "core/ref.h"
#include "ui/toolkit/window_handle.h"

class tWindow;

/** Gives windows to the shell. */
class tWindowManager {
 public:
  /** The first handle of a window. Empty when the window wants no place (a menu row that does not
   *  apply), or when memory is short. */
  static tWindowHandle Register(const tRef<tWindow>& window);

  /** While set, the arrows move the edge between the windows of a split page. Opening a menu ends
   *  it. */
  static bool IsResizing();
  static void SetResizing(bool on);
};
