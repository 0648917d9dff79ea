#include "ui/toolkit/fitted_text.h"

#include <algorithm>
#include <optional>

#include "graphics/graphics.h"
#include "graphics/text_news.h"

namespace {

// Letters below this font are no smaller, or too small to read from a helm.
constexpr int kSmallestFont = 9;
// Fonts from here on are chosen by hand and have no smaller brothers.
constexpr int kFirstLoneFont = 18;

int NextSmaller(int font) { return font > kSmallestFont && font < kFirstLoneFont ? font - 1 : 0; }

int SmallestOf(int font) {
  while (const int smaller = NextSmaller(font)) font = smaller;
  return font;
}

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
  TextMaimed().Tell(shown);
  return {shown, font, tGraphics::GetTextExtent(font, shown)};
}

/** The first font from `font` downwards in which the text fits, as it is or broken into lines. */
std::optional<tFittedText> StepDown(const tString& text, int font, tSize room, bool broken) {
  for (; font > 0; font = NextSmaller(font)) {
    tFittedText fitted{text, font, tGraphics::GetTextExtent(font, text)};
    if (broken && !tGraphics::WrapText(font, text, room.width, fitted.text, fitted.size)) continue;
    if (fitted.size.width <= room.width && fitted.size.height <= room.height) return fitted;
  }
  return std::nullopt;
}

}  // namespace

tFittedText FitInto(const tString& text, int font, tSize room) {
  const tFontMetrics metrics = tGraphics::GetFontMetrics(font);
  // A room for several lines has them from the start; others only where small letters do not help.
  const bool high = room.height >= 2 * metrics.height;
  // Letters without a tail may stand on the lower edge.
  const tSize line{room.width, room.height + metrics.descent};
  const tSize lines{room.width, room.height + 1};
  if (auto fitted = StepDown(text, font, high ? lines : line, high)) return *fitted;
  if (auto fitted = StepDown(text, font, lines, true)) return *fitted;
  return CutLines(text, SmallestOf(font), room);
}

tFittedText FitLine(const tString& text, int font, int width) {
  constexpr int kAnyHeight = 1000;
  if (auto fitted = StepDown(text, font, {width, kAnyHeight}, false)) return *fitted;
  const int smallest = SmallestOf(font);
  const tString cut = CutLine(text, smallest, width);
  return {cut, smallest, tGraphics::GetTextExtent(smallest, cut)};
}

tString CutLine(const tString& text, int font, int width) {
  if (tGraphics::GetTextExtent(font, text).width <= width) return text;
  const tString cut = Cut(text, font, width);
  TextMaimed().Tell(cut);
  return cut;
}
