#include "graphics/text_block.h"

tTextBlock::tTextBlock(const tFontFace& font, const tString& text, int flags)
    : font(font), text(text), flags(flags) {
  ForEachTextLine(text, [&](tTextLine line) {
    ++lines;
    width = std::max(width, TextWidth(font, line));
  });
  top = Top();
}

tRect tTextBlock::Box() const {
  const int left = Left(width);
  return {left, top, left + width - 1, top + lines * font.Height() - 1};
}

int tTextBlock::Left(int lineWidth) const {
  if (flags & kTextCentred) return -(lineWidth / 2);
  return flags & kTextRight ? -lineWidth : 0;
}

int tTextBlock::Top() const {
  const int aboveCapitals = font.Ascent() - font.CapHeight();
  const int height = lines * font.Height();
  if (flags & kTextMiddle) return -(height / 2);
  if (flags & kTextCapMiddle) return -((aboveCapitals + height - font.Descent()) / 2);
  if (flags & kTextBottom) return -height;
  if (flags & kTextBaseline) return -(height - font.Descent());
  if (flags & kTextRowTop) return (font.Height() - font.CapHeight()) / 2 - aboveCapitals;
  return 0;
}
