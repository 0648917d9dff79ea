#pragma once

#include <array>

#include "graphics/canvas.h"
#include "pages/map/cursor_texts.h"

/** The distances of four rings that divide a range evenly, from the inside out. */
struct tRangeRings {
  tRangeRings(double rangeMetres, const tMapWording& wording);

  /** The widest has the width of `area` for its radius. */
  void Draw(tCanvas& canvas, const tRect& area, tScreenPoint centre) const;

  std::array<tString, 4> labels;
  tString unit;
};
