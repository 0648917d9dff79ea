#pragma once

#include "ui/toolkit/control.h"

/** A value between two ends that moves in steps and applies as it moves. */
class tBar : public tControl {
 public:
  tBar(const tRect& place, int max) : tControl(place), max(max) {}

  void SetRange(int min, int max);
  void SetStep(int to) { step = to > 0 ? to : 1; }
  /** Kept within the range, but not brought onto a step. */
  void SetValue(int to);
  int GetValue() const { return value; }
  /** False at the end. */
  bool MoveBy(int steps);

 protected:
  /** How far a level lies from the low end, on a way of so many pixels. */
  int WayTo(int level, int pixels) const;

  int min = 0, max, step = 1, value = 0;
};
