#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "graphics/pixmap.h"

class tCanvas;

/** A picture that is drawn once and then laid over any ground, soft edges and all. A keyed copy
 *  would give a dial a jagged rim. */
class tCutOut {
 public:
  /** Empty. */
  tCutOut() = default;
  /** `draw` is called twice, on black and on white: the difference is what shines through. Empty
   *  when memory is short. */
  tCutOut(tSize size, const std::function<void(tCanvas&)>& draw);

  /** Within the canvas's clip rectangle. */
  void LayOver(tCanvas& canvas, tScreenPoint corner) const;

 private:
  /** Pixels of a row through which equally much of the ground shines. */
  struct tRun {
    std::int16_t y, from, to;
    std::int16_t ground;  // thirty-firsts
  };

  tPixmap onBlack;
  std::vector<tRun> runs;
};
