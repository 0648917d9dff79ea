#pragma once

#include <iterator>

/** The presses of the zoom keys with which a technician brings up controls that are not for
 *  everybody. A wrong one starts the count again from the next. */
class tServiceKeys {
 public:
  enum tZoom { In, Out };

  /** True for the press that unlocks. */
  bool Take(tZoom key, bool pressed) {
    if (!pressed || AreUnlocked()) return false;
    matched = key == kSequence[matched] ? matched + 1 : 0;
    return AreUnlocked();
  }
  bool AreUnlocked() const { return matched == std::ssize(kSequence); }

 private:
  static constexpr tZoom kSequence[] = {Out, Out, In, In, Out, Out};
  int matched = 0;
};
