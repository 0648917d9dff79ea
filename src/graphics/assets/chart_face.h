#pragma once

#include <cstdint>
#include <span>

/** A face of the charts' own texts: names, soundings, lights. Its letters are cells of 4-bit pixels
 * in equal steps, drawn when the program is built from assets/fonts/chart_faces.tsv. */
struct tChartFace {
  char name[20];
  int16_t width;  // of a cell, which is also the step to the next letter
  int16_t height;
  int16_t rowBytes;
  int16_t glyphBytes;  // a byte with the step, then the rows
  int16_t descent;     // rows below the feet of the capitals
  uint8_t first;
  uint8_t last;
  uint32_t firstByte;

  static constexpr int kFaces = 9;

  static const tChartFace& Of(int slot);

  /** For each code from first to last 4 bytes, little-endian: where its glyph begins in this data.
   *  Then 0xFFFFFFFF, the empty glyph and the drawn ones. A glyph's bottom row comes first; the
   * left pixel of a pair lies in the low half of its byte, 15 for ink and 0 for ground. */
  std::span<const uint8_t> Glyphs() const;
};
