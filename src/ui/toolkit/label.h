#pragma once

#include "ui/toolkit/control.h"

enum class tAlign { Left, Centre, Right };

/** A text. */
class tLabel : public tControl {
 public:
  explicit tLabel(const tRect& place, tAlign align = tAlign::Left)
      : tControl(place), align(align) {}
  tControlKind GetKind() const override { return tControlKind::Label; }
  bool TakesFocus() const override { return false; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  void SetAlignment(tAlign to) { align = to; }

 private:
  tAlign align;
};
