#pragma once

#include <cstdint>

/** A pixel of the screen: RGB555, red in bits 10 to 14, blue in bits 0 to 4. */
using tPixel = std::uint16_t;

/** Pixels that stand for something else than a colour. A keyed copy leaves the first one out and
 *  puts the colours of the line and the fill slot in place of the others. */
constexpr tPixel kTransparentPixel = 255;
constexpr tPixel kLineSlotPixel = 254;
constexpr tPixel kFillSlotPixel = 253;

constexpr bool IsMark(tPixel p) { return static_cast<tPixel>(p - kFillSlotPixel) <= 2; }

struct tRgb {
  std::uint8_t red = 0;
  std::uint8_t green = 0;
  std::uint8_t blue = 0;

  constexpr bool operator==(const tRgb&) const = default;
};

/** The nearest pixel; never one of the marks above. */
constexpr tPixel PackRgb(tRgb c) {
  const auto pixel = static_cast<tPixel>((c.red >> 3) << 10 | (c.green >> 3) << 5 | c.blue >> 3);
  return IsMark(pixel) ? static_cast<tPixel>(pixel + (1 << 5)) : pixel;
}

constexpr tRgb UnpackRgb(tPixel p) {
  const auto wide = [](int five) { return static_cast<std::uint8_t>(five << 3 | five >> 2); };
  return {wide(p >> 10 & 31), wide(p >> 5 & 31), wide(p & 31)};
}
