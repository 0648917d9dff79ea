#pragma once

#include "ui/toolkit/control.h"

/** ENT presses it; the release is what counts. */
class tPushButton : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::PushButton; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  /** Looks held down. A screen may set it for buttons that show a key of the unit. */
  bool IsPressed() const { return down; }
  void SetPressed(bool on) { down = on; }

 protected:
  tSize LabelRoom() const override;

 private:
  bool down = false;
};
