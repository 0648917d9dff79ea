#include "ui/toolkit/fitted_text.h"

#include <algorithm>

#include "graphics/graphics.h"

namespace {

// Letters below this font are no smaller, or too small to read from a helm.
constexpr int kSmallestFont = 9;
// Fonts from here on are chosen by hand and have no smaller brothers.
constexpr int kFirstLoneFont = 18;

int NextSmaller(int font) { return font > kSmallestFont && font < kFirstLoneFont ? font - 1 : 0; }

/** The longest beginning of a line that leaves room for the mark. */
tString Cut(const tString& line, int font, int width) {
  const tString mark = "..";
  int low = 0, high = line.Length();
  while (low < high) {
    const int middle = (low + high + 1) / 2;
    const tString shorter = line.Mid(0, middle - 1) + mark;
    if (tGraphics::GetTextExtent(font, shorter).width <= width) {
      low = middle;
    } else {
      high = middle - 1;
    }
  }
  tString cut = low > 0 ? line.Mid(0, low - 1) : tString();
  cut.TrimRight();
  return cut + mark;
}

tFittedText CutLines(const tString& text, int font, tSize room) {
  const int lineHeight = tGraphics::GetFontMetrics(font).height;
  const int lines = std::max(room.height / std::max(lineHeight, 1), 1);
  tString wrapped;
  tSize size;
  if (lines == 1 || !tGraphics::WrapText(font, text, room.width, wrapped, size)) wrapped = text;
  const int end = wrapped.FindNth('\n', lines);
  tString shown = end < 0 ? wrapped : wrapped.Mid(0, end - 1);
  const int lastLine = lines == 1 ? -1 : shown.FindNth('\n', lines - 1);
  const tString last = shown.Mid(lastLine + 1, shown.Length() - 1);
  shown.Truncate(lastLine + 1);
  shown += Cut(last, font, room.width);
  return {shown, font, tGraphics::GetTextExtent(font, shown)};
}

}  // namespace

tFittedText FitInto(const tString& text, int font, tSize room) {
  tFittedText fitted{text, font, tGraphics::GetTextExtent(font, text)};
  for (int smaller = font; smaller > 0; smaller = NextSmaller(smaller)) {
    const tFontMetrics metrics = tGraphics::GetFontMetrics(smaller);
    // Letters without a tail may stand on the lower edge.
    const int height = room.height + metrics.descent;
    fitted.font = smaller;
    fitted.size = tGraphics::GetTextExtent(smaller, text);
    if (fitted.size.width <= room.width && fitted.size.height <= height) return fitted;
    if (height >= 2 * metrics.height &&
        tGraphics::WrapText(smaller, text, room.width, fitted.text, fitted.size) &&
        fitted.size.height <= height) {
      return fitted;
    }
    fitted.text = text;
  }
  return CutLines(text, fitted.font, room);
}

tFittedText FitLine(const tString& text, int font, int width) {
  tFittedText fitted{text, font, {}};
  for (int smaller = font; smaller > 0; smaller = NextSmaller(smaller)) {
    fitted.font = smaller;
    fitted.size = tGraphics::GetTextExtent(smaller, text);
    if (fitted.size.width <= width) return fitted;
  }
  fitted.text = Cut(text, fitted.font, width);
  fitted.size = tGraphics::GetTextExtent(fitted.font, fitted.text);
  return fitted;
}
