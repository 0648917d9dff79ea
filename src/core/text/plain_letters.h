#pragma once

#include <string_view>

#include "core/text/unit.h"
#include "core/text/utf8.h"

/** What is written for a character that neither glyph page has: the plain letter ("Brasov", and
 *  "Thasos" for Greek), "oe" for one that is two, nothing for an accent that stands alone, and "?" for
 *  other scripts. */
std::string_view PlainLetters(char32_t codePoint);

inline bool HasGlyph(char32_t codePoint) { return codePoint == '?' || UnitOf(codePoint) != '?'; }

/** Takes the first character off a UTF-8 text that is not empty, and gives `take` each unit that is
 *  written for it. */
void TakeUnits(std::string_view& utf8, auto take) {
  const char32_t codePoint = TakeCodePoint(utf8);
  if (HasGlyph(codePoint)) return take(UnitOf(codePoint));
  for (const char letter : PlainLetters(codePoint)) take(tUnit(letter));
}
