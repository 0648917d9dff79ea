#pragma once

#include "graphics/draw_state.h"

/** How a line is drawn: 1 to 4 pixels wide, in one colour, or in a pattern of two. */
struct tStroke {
  int width = 1;
  tPixel colour = 0;
  tPixel gap = kTransparentPixel;
  tLinePattern* pattern = nullptr;  // its phase moves on
};

/** From one pixel to another. Lines that are neither level nor upright get soft edges. */
void DrawStroke(const tRaster& raster, int x1, int y1, int x2, int y2, const tStroke& stroke);
