#pragma once

#include "ui/toolkit/bar.h"

/** A track, label on top. Left and Right move the value while it has the focus. */
class tSlider : public tBar {
 public:
  explicit tSlider(const tRect& place) : tBar(place, 10) {}
  tControlKind GetKind() const override { return tControlKind::Slider; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

 protected:
  tSize LabelRoom() const override;
};
