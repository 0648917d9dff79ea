#pragma once

#include "ui/toolkit/bar.h"

/** An upright bar, worked with Up and Down in its edit mode. */
class tLevelBar : public tBar {
 public:
  explicit tLevelBar(const tRect& place) : tBar(place, 100) {}
  tControlKind GetKind() const override { return tControlKind::LevelBar; }
  bool IsLive() const override { return true; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  /** A mark beside the bar; nothing outside the range. */
  void SetMarkerLevel(int level) { marker = level; }

 private:
  int marker = -1;
};
