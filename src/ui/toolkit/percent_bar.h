#pragma once

#include "ui/toolkit/control.h"

/** How far something has got. */
class tPercentBar : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::PercentBar; }
  bool TakesFocus() const override { return false; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;

  /** Any number; the bar shows 0 to 100. */
  void SetValue(int percent) { value = percent; }
  int GetValue() const { return value; }

 protected:
  tSize LabelRoom() const override;

 private:
  int value = 0;
};
