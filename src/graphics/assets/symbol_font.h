#pragma once

#include <cstdint>
#include <span>

/** The symbols of the charts (buoys, beacons, lights, wrecks), drawn when the program is built from
 *  assets/chart. A font holds cells of one size whose pixels are chart colours of 4 bits: the
 * bottom row first, the left pixel of a pair in the high half of a byte, kClear where the ground
 * shows. */
struct tSymbolFont {
  struct tAnchor {
    int16_t x, y;  // the pixel on the marked place, y up from the bottom row; it may lie outside
  };

  static constexpr uint8_t kClear = 7;
  /** These have their meaning in symbols only. */
  static constexpr uint8_t kBlackPaint = 12, kWhitePaint = 13, kWhiteLight = 14;

  int16_t number;
  int16_t width;
  int16_t height;
  int16_t symbols;  // codes run from 0; one without a picture is clear
  int16_t bytesPerRow;
  int16_t bytesPerSymbol;
  uint32_t firstByte;
  uint32_t firstAnchor;

  /** Fonts 20 and 22 to 27; null for another number. */
  static const tSymbolFont* Find(int number);

  std::span<const uint8_t> Pixels() const;
  std::span<const tAnchor> Anchors() const;
};
