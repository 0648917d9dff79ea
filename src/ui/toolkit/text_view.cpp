#include "ui/toolkit/text_view.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/icon_set.h"
#include "graphics/text_layout.h"
#include "ui/toolkit/control_look.h"

namespace {
constexpr int kMargin = 6;
constexpr int kScrollBarWidth = 24;
constexpr int kLabelLine = 22;
}  // namespace

tSize tTextView::LabelRoom() const { return {place.Width(), kLabelLine - 4}; }

tRect tTextView::Frame() const {
  tRect frame = place;
  if (!GetLabel().IsEmpty()) frame.top += kLabelLine;
  return frame;
}

void tTextView::Clear() {
  lines.clear();
  first = 0;
}

void tTextView::AddText(const tString& text, bool newLine, int x) {
  const int height = lineHeight > 0 ? lineHeight : tGraphics::GetFontMetrics(lineFont).height;
  const int width = place.Width() - 2 * kMargin - kScrollBarWidth - x;
  tString wrapped;
  tSize size;
  if (!tGraphics::WrapText(lineFont, text, width, wrapped, size)) wrapped = text;
  ForEachTextLine(wrapped, [&](tTextLine line) {
    if (newLine || lines.empty()) lines.push_back({{}, height});
    newLine = true;
    tString part;
    for (const tUnit unit : line) part += unit;
    lines.back().parts.push_back({part, x, lineFont, tIconSet::kNoIcon});
    lines.back().height = std::max(lines.back().height, height);
  });
}

void tTextView::AddIcon(int icon, int x, int iconSet) {
  if (lines.empty()) AddText("");
  lines.back().parts.push_back({{}, x, lineFont, icon, iconSet});
}

/** The first line of the last full view. */
int tTextView::LastTop() const {
  int room = Frame().Height() - 2 * kMargin;
  int line = LineCount();
  while (line > 0 && room >= lines[line - 1].height) room -= lines[--line].height;
  return line;
}

void tTextView::SetFirstLine(int line) { first = std::clamp(line, 0, LastTop()); }

bool tTextView::CanScroll() const { return LastTop() > 0; }

bool tTextView::Scroll(int by) {
  const int was = first;
  SetFirstLine(first + by);
  return first != was;
}

void tTextView::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  const tRect frame = Frame();
  DrawLabel(canvas, place.left, place.top, kTextRowTop | kTextOutlined);
  DrawWell(canvas, frame, focus, true);
  const tRect clip = canvas.ClipRect();
  const tRect inner = frame.Shrunk(2);
  canvas.SetClipRect(inner.And(clip));
  if (CanScroll()) {
    tRect bar = inner;
    bar.left = bar.right - kScrollBarWidth + 1;
    DrawScrollBar(canvas, bar, first, LineCount() - LastTop(), LineCount());
  }
  const int greyed = IsEnabled() ? 0 : kTextGreyed;
  int y = frame.top + kMargin;
  for (int i = first; i < LineCount() && y <= inner.bottom; ++i) {
    for (const tPart& part : lines[i].parts) {
      const int x = place.left + kMargin + part.x;
      if (part.icon != tIconSet::kNoIcon) {
        canvas.SelectIconSet(part.iconSet);
        canvas.DrawIcon(x, y, part.icon);
        canvas.SelectIconSet(0);
      } else {
        canvas.SelectFont(part.font);
        canvas.DrawText(x, y, part.text, greyed);
      }
    }
    y += lines[i].height;
  }
  canvas.SetClipRect(clip);
}

tAnswer tTextView::OnKey(tKey key, bool pressed) {
  if (key != tKey::Up && key != tKey::Down) return tAnswer::NotMine;
  if (!pressed) return tAnswer::Taken;
  return Scroll(key == tKey::Up ? -1 : 1) ? tAnswer::Taken : tAnswer::NotMine;
}
