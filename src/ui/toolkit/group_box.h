#pragma once

#include "ui/toolkit/control.h"

/** A line round controls that belong together, its label set into the top edge. Without a label it
 *  is a plain frame, which a screen may fill itself: a lamp, a preview. */
class tGroupBox : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::GroupBox; }
  /** For a box that stands for what lies in it. */
  void SetTakesFocus(bool on) { takesFocus = on; }
  bool TakesFocus() const override { return takesFocus; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;

 protected:
  tSize LabelRoom() const override;

 private:
  bool takesFocus = false;
};
