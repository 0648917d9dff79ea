#pragma once

#include "graphics/rect.h"
#include "graphics/styles.h"
#include "graphics/text_layout.h"

/** Lines of text placed about the origin, which is the point that DrawText is given. */
class tTextBlock {
 public:
  /** Font and text must outlive it. */
  tTextBlock(const tFontFace& font, const tString& text, int flags);

  tRect Box() const;

  /** Calls glyph(x, y, const tGlyph&) with the place of each letter's box. */
  template <class F>
  void ForEachGlyph(F glyph) const {
    int y = top;
    ForEachTextLine(text, [&](tTextLine line) {
      int x = Left(TextWidth(font, line));
      for (const tUnit unit : line) {
        const tGlyph& g = font.Glyph(unit.page, unit.code);
        if (g.width) glyph(x + g.left, y + g.top, g);
        x += g.advance;
      }
      y += font.Height();
    });
  }

 private:
  int Left(int lineWidth) const;
  int Top() const;

  const tFontFace& font;
  const tString& text;
  const int flags;
  int lines = 0;
  int width = 0;
  int top = 0;
};
