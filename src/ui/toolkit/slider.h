#pragma once

#include "ui/toolkit/control.h"

/** A value on a track, label on top. Left and Right move it while it has the focus, and it applies
 *  as it moves. */
class tSlider : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::Slider; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  void SetRange(int min, int max);
  void SetStep(int to) { step = to > 0 ? to : 1; }
  /** Kept within the range. */
  void SetValue(int to);
  int GetValue() const { return value; }
  /** False at the end. */
  bool MoveBy(int steps);

 protected:
  tSize LabelRoom() const override;

 private:
  int min = 0, max = 10, step = 1, value = 0;
};
