#include "ui/toolkit/percent_bar.h"

#include <algorithm>

#include "core/text/number_text.h"
#include "ui/toolkit/control_look.h"

namespace {
// Bars without room for a label line have it inside.
constexpr int kLowestWithLine = 30;
}  // namespace

tSize tPercentBar::LabelRoom() const {
  return {place.Width() - 8, std::min(place.Height() / 2, 18)};
}

void tPercentBar::Draw(tCanvas& canvas, tFocus) {
  if (!IsVisible()) return;
  tRect bar = place;
  const bool hasLine = place.Height() >= kLowestWithLine && !GetLabel().IsEmpty();
  if (hasLine) {
    DrawLabel(canvas, place.left, place.top, kTextRowTop | kTextOutlined);
    bar.top += LabelSize().height + 2;
  }
  DrawWell(canvas, bar, tFocus::None, true);
  const tRect inner = bar.Shrunk(2);
  const int filled = inner.Width() * std::clamp(value, 0, 100) / 100;
  const tString text = IntText(std::clamp(value, 0, 100)) + tString("%");
  const tScreenPoint middle{(inner.left + inner.right) / 2, (inner.top + inner.bottom) / 2 + 1};
  const tRect clip = canvas.ClipRect();
  canvas.SelectFont(inner.Height() >= 18 ? 12 : 9);
  // The figure changes its colour where the bar passes under it.
  const tRect done{inner.left, inner.top, inner.left + filled - 1, inner.bottom};
  const tRect open{inner.left + filled, inner.top, inner.right, inner.bottom};
  if (!done.IsEmpty()) {
    canvas.SetClipRect(done.And(clip));
    canvas.DrawBox(done, kBoxSelected);
    canvas.DrawText(middle, text, kTextOnPoint | kTextSelected);
  }
  if (!open.IsEmpty()) {
    canvas.SetClipRect(open.And(clip));
    canvas.DrawText(middle, text, kTextOnPoint);
  }
  canvas.SetClipRect(clip);
}
