#pragma once

#include <array>
#include <cstdint>
#include <span>

/** One letter as it stands on the screen. Its ink is a box of `width` x `height` values from the
 * top row down, each 0 (the ground shows) to kFullInk (the text's colour covers the pixel). */
struct tGlyph {
  int8_t left;    // from the pen to the box; negative where a letter leans back
  int8_t top;     // from the top of the line to the box; negative for the highest accents
  uint8_t width;  // 0 for a blank
  uint8_t height;
  uint8_t advance;  // from this pen position to the next
  uint32_t ink;     // where the ink lies in the font data

  static constexpr int kFullInk = 32;
};

/** One of the 41 fonts, drawn to whole pixels when the program is built. Sizes are in pixels.
 *  Letters stand side by side without kerning, and digits of a font are equally wide. */
class tFontFace {
 public:
  static constexpr int kFonts = 41;
  static constexpr int kMenuFont = 12;

  /** Fonts are numbered from 1. Any other number gives the menu font. */
  static const tFontFace& Of(int font);

  /** One line, with the tails of small letters and room for accents. */
  int Height() const { return ascent + descent; }
  /** From the top of the line to the baseline. */
  int Ascent() const { return ascent; }
  /** From the baseline to the foot of the line. */
  int Descent() const { return descent; }
  /** The height of capitals and digits, which is what the eye centres. */
  int CapHeight() const { return capHeight; }

  /** Page 0 is ISO 8859-1, page 1 the second one (assets/lang/page1.tsv); others read as page 0.
   *  A code without a letter gives an empty glyph. */
  const tGlyph& Glyph(uint8_t page, uint8_t code) const { return glyphs[page == 1][code]; }

  /** The letter's ink, width x height values. */
  static std::span<const uint8_t> Ink(const tGlyph& glyph);

  /** The letter spread by one pixel to all sides, for text that must stand out from any ground:
   *  (width + 2) x (height + 2) values, the box beginning one pixel up and left of the letter's. */
  static std::span<const uint8_t> Halo(const tGlyph& glyph);

 private:
  friend class tFontMaker;  // the build tool that writes them

  int16_t ascent;
  int16_t descent;
  int16_t capHeight;
  std::array<std::array<tGlyph, 256>, 2> glyphs;
};
