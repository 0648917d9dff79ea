#pragma once

#include <cstdint>
#include <span>

/** The textures that fill areas of the charts (anchorages, restricted areas, separation zones),
 * drawn when the program is built from assets/fills. One pattern has several pictures of one size.
 */
struct tFillPattern {
  int16_t number;
  int16_t width;
  int16_t height;
  int16_t variants;
  int32_t bytesPerVariant;
  uint32_t firstByte;

  /** Patterns 1 to 3; null for another number. */
  static const tFillPattern* Find(int number);

  /** One bit for each pixel, set for ink, the top row first and the left pixel in the lowest bit. A
   *  row fills whole bytes: bits that it doesn't need lie before its left pixel. */
  std::span<const uint8_t> Bits() const;
};
