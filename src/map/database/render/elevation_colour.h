#pragma once

#include "graphics/pixel.h"

/** From green at `base` over sand to brown three steps above it, and snow above the ceiling; darker or
 *  lighter by the slope, which is the two top bits of a sample in their place. */
tPixel ElevationColour(int height, int base, int step, int slopeBits, int ceiling);
