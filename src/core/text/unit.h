#pragma once

#include <cstdint>

/** One character of a text: a code on a glyph page. Page 0 is ISO 8859-1, page 1 the instrument's
 *  own set with the letters that page 0 lacks (assets/lang/page1.tsv). */
struct tUnit {
  std::uint8_t page;
  std::uint8_t code;

  tUnit() = default;
  constexpr tUnit(char onPage0) : page(0), code(static_cast<std::uint8_t>(onPage0)) {}
  constexpr tUnit(int page, int code)
      : page(static_cast<std::uint8_t>(page)), code(static_cast<std::uint8_t>(code)) {}

  constexpr bool operator==(const tUnit&) const = default;
};

constexpr int kGlyphPages = 2;

/** A character that neither page has becomes a question mark. */
tUnit UnitOf(char32_t codePoint);
char32_t CodePointOf(tUnit unit);
