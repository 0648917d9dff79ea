#pragma once

#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/window_code.h"

/** The presses of the zoom keys with which a technician brings up controls that are not for
 *  everybody. They stay until the screen is closed. */
class tServiceKeys {
 public:
  /** True for the press that unlocks. */
  bool Take(int key, bool pressed) {
    if (!pressed || areUnlocked) return false;
    return areUnlocked = sequence.IsCompletedBy(key);
  }
  bool AreUnlocked() const { return areUnlocked; }

 private:
  static constexpr int kKeys[] = {kZoomOutKey, kZoomOutKey, kZoomInKey,
                                  kZoomInKey,  kZoomOutKey, kZoomOutKey};
  tKeySequence sequence{kKeys};
  bool areUnlocked = false;
};
