#pragma once

#include <cstdint>

/** A picture of 16-bit pixels, five bits for each colour, red highest. It owns nothing. */
struct tRgb555Surface {
  uint16_t* pixels = nullptr;
  int32_t width = 0;
  int32_t height = 0;
  /** Pixels from one row to the next. */
  int32_t stride = 0;

  uint16_t* Row(int32_t y) const { return pixels + static_cast<int64_t>(y) * stride; }
};
