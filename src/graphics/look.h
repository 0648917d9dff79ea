#pragma once

#include <span>

#include "graphics/colours.h"
#include "graphics/pixel.h"

/** What one logical colour looks like in the three built-in display modes, 0xRRGGBB. */
struct tLook {
  int logicalColour;
  std::uint32_t day;
  std::uint32_t highContrast;
  std::uint32_t night;
};

/** The rows that have a look of their own; all other logical colours look like kColourWindow. */
std::span<const tLook> Looks();

/** Colours of the palette that stand from the start: 0 to 31. */
struct tPaletteStart {
  std::uint32_t day;
  std::uint32_t night;  // kDimmed: what the day's colour becomes in night mode
};
constexpr std::uint32_t kDimmed = 0xFF000000;
std::span<const tPaletteStart> PaletteStart();

constexpr tRgb RgbOf(std::uint32_t hex) {
  return {static_cast<std::uint8_t>(hex >> 16), static_cast<std::uint8_t>(hex >> 8),
          static_cast<std::uint8_t>(hex)};
}
