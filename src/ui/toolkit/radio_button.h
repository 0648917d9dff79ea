#pragma once

#include "ui/toolkit/control.h"

/** One of a group. The window lets go the others of the group when the user selects it. */
class tRadioButton : public tControl {
 public:
  explicit tRadioButton(const tRect& place, int group = 0) : tControl(place), group(group) {}
  tControlKind GetKind() const override { return tControlKind::RadioButton; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  int Group() const { return group; }
  bool IsSelected() const { return selected; }
  void SetSelected(bool on) { selected = on; }

 protected:
  tSize LabelRoom() const override;

 private:
  const int group;
  bool selected = false;
};
