#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "graphics/text_news.h"

namespace {

// Fonts that stand in for one another when a text is too long; 27 and up are chosen by hand only.
constexpr int kFittingFonts = 26;

/** One line broken into as many as it takes. False when a single letter is too wide. */
bool WrapLine(const tFontFace& font, tTextLine line, int width, tString& out, bool& brokeWord) {
  while (true) {
    int used = 0;
    std::size_t fits = 0;
    std::size_t blank = 0;  // where the last blank stood that ends a line in time
    while (fits < line.size()) {
      const tUnit unit = line[fits];
      used += font.Glyph(unit.page, unit.code).advance;
      if (unit == tUnit(' ') && fits > 0) blank = fits;
      if (used > width && unit != tUnit(' ')) break;
      ++fits;
    }
    if (fits == line.size()) {
      for (const tUnit unit : line) out += unit;
      return true;
    }
    if (fits == 0) return false;
    const std::size_t end = blank ? blank : fits;
    if (!blank) brokeWord = true;
    for (const tUnit unit : line.first(end)) out += unit;
    out += tUnit('\n');
    line = line.subspan(end);
    while (!line.empty() && blank && line[0] == tUnit(' ')) line = line.subspan(1);
  }
}

tSize Extent(const tFontFace& font, const tString& text) {
  tSize size;
  ForEachTextLine(text, [&](tTextLine line) {
    size.width = std::max(size.width, TextWidth(font, line));
    size.height += font.Height();
  });
  return size;
}

bool FitsInto(tSize size, tSize room) {
  return size.width <= room.width && size.height <= room.height;
}

}  // namespace

tFontMetrics tGraphics::GetFontMetrics(int number) {
  if (number < 1 || number > tFontFace::kFonts) return {};
  const tFontFace& font = tFontFace::Of(number);
  return {font.Height(), font.Descent(), font.Height(), 0};
}

tSize tGraphics::GetTextExtent(int font, const tString& text) {
  return Extent(tFontFace::Of(font), text);
}

bool tGraphics::WrapText(int number, const tString& text, int width, tString& wrapped,
                         tSize& size) {
  const tFontFace& font = tFontFace::Of(number);
  tString out;
  bool first = true, fits = true, brokeWord = false;
  ForEachTextLine(text, [&](tTextLine line) {
    if (!first) out += tUnit('\n');
    first = false;
    fits = fits && WrapLine(font, line, width, out, brokeWord);
  });
  wrapped = fits ? out : tString();
  size = fits ? Extent(font, wrapped) : tSize{};
  if (brokeWord) TextMaimed().Tell(wrapped);
  return fits;
}

int tGraphics::FitText(int font, const tString& text, tSize room, tString& fitted, tSize& size) {
  for (int smaller = font; smaller >= 1; --smaller) {
    if (WrapText(smaller, text, room.width, fitted, size) && FitsInto(size, room)) return smaller;
    if (smaller > kFittingFonts) break;
    font = smaller;
  }
  const int lines = std::max(room.height / tFontFace::Of(font).Height(), 1);
  if (!WrapText(font, text, room.width, fitted, size)) return font;
  int end = 0;
  for (int line = 0; end < fitted.Length(); ++end) {
    if (fitted[end] == tUnit('\n') && ++line == lines) break;
  }
  fitted.Truncate(end);
  TextMaimed().Tell(fitted);
  size = Extent(tFontFace::Of(font), fitted);
  return font;
}

int tGraphics::FitText(int font, const tString& text, int width) {
  int smallest = font;
  for (int smaller = font; smaller >= 1; --smaller) {
    smallest = smaller;
    if (GetTextExtent(smaller, text).width <= width || smaller > kFittingFonts) break;
  }
  return smallest;
}

int tGraphics::FitTextFont(const tString& text, int height, tSize room) {
  const auto heightOf = [](int font) { return tFontFace::Of(font).Height(); };
  int nearest = 1;
  for (int font = 2; font <= kFittingFonts; ++font) {
    if (std::abs(heightOf(font) - height) < std::abs(heightOf(nearest) - height)) nearest = font;
  }
  int best = 1;
  for (int font = 1; font <= kFittingFonts; ++font) {
    if (heightOf(font) <= heightOf(nearest) && heightOf(font) > heightOf(best) &&
        FitsInto(GetTextExtent(font, text), room)) {
      best = font;
    }
  }
  return best;
}
