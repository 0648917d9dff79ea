#pragma once

#include "ui/toolkit/control.h"

class tCheckBox : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::CheckBox; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  bool IsChecked() const { return checked; }
  void SetChecked(bool on) { checked = on; }
  void Toggle() { checked = !checked; }

 protected:
  tSize LabelRoom() const override;

 private:
  bool checked = false;
};
