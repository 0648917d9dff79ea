#pragma once

#include <span>

#include "core/text/string.h"
#include "graphics/assets/font_face.h"

/** One line of a text. Lines end at line feeds; carriage returns take no room. */
using tTextLine = std::span<const tUnit>;

/** Calls line(tTextLine) for each line; an empty text has one. */
template <class F>
void ForEachTextLine(const tString& text, F line) {
  const tUnit* from = text.begin();
  for (const tUnit* at = from; at != text.end(); ++at) {
    if (*at != tUnit('\n')) continue;
    line(tTextLine(from, at));
    from = at + 1;
  }
  line(tTextLine(from, text.end()));
}

inline int TextWidth(const tFontFace& font, tTextLine line) {
  int width = 0;
  for (const tUnit unit : line) width += font.Glyph(unit.page, unit.code).advance;
  return width;
}
