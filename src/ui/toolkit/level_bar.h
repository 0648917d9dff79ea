#pragma once

#include "ui/toolkit/control.h"

/** An upright bar, worked with Up and Down in its edit mode. It applies as it moves. */
class tLevelBar : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::LevelBar; }
  bool IsLive() const override { return true; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  void SetRange(int min, int max);
  void SetStep(int to) { step = to > 0 ? to : 1; }
  /** Kept within the range, but not brought onto a step. */
  void SetValue(int to);
  int GetValue() const { return value; }
  /** A mark beside the bar; nothing outside the range. */
  void SetMarkerLevel(int level) { marker = level; }

 private:
  int min = 0, max = 100, step = 1, value = 0, marker = -1;
};
