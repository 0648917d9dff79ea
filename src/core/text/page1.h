#pragma once

#include <array>
#include <cstdint>

/** The code points of the second glyph page; 0 where it is empty. */
inline constexpr std::array<char16_t, 256> kPage1CodePoints = [] {
  struct tRow {
    std::uint8_t code;
    char16_t codePoint;
  };
  constexpr tRow kRows[] = {
#include "core/text/page1.inc"
  };
  std::array<char16_t, 256> points{};
  for (const tRow& row : kRows) points[row.code] = row.codePoint;
  return points;
}();
