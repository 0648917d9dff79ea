#pragma once

#include "ui/toolkit/control.h"

/** A control that holds a value: its label on top, the value in a box below. Without a label, or in
 *  a low place, the box takes all of it. */
class tField : public tControl {
 public:
  using tControl::tControl;

  /** Puts the label to the left of the box, into this part of the width. 0: on top again. */
  void SetLabelColumn(int percent);

 protected:
  tSize LabelRoom() const override;
  /** Where the value stands. */
  tRect Box() const;
  bool HasLabelLine() const;
  /** Label and box, ready for the value. */
  void DrawField(tCanvas& canvas, tFocus focus) const;
  /** A text in the box, as it fits, with room kept free at the right. */
  void DrawValue(tCanvas& canvas, const tString& value, int roomAtRight = 0) const;

 private:
  int labelPercent = 0;
};
