#pragma once

#include "graphics/canvas.h"

/** Where north lies on a map that is turned: one of sixteen arrows about an "N". It does not flutter
 *  between two of them. */
class tNorthIndicator {
 public:
  void Follow(int mapRotation);
  /** Sixteenths of a turn, clockwise. */
  int Direction() const { return direction; }
  void Draw(tCanvas& canvas, tScreenPoint centre) const;

 private:
  int Degrees() const { return direction * 45 / 2; }

  int direction = 0;
};
