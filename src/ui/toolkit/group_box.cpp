#include "ui/toolkit/group_box.h"

namespace {
constexpr int kIndent = 8;
}

tSize tGroupBox::LabelRoom() const { return {place.Width() - 2 * kIndent - 4, 24}; }

void tGroupBox::Draw(tCanvas& canvas, tFocus) {
  if (!IsVisible()) return;
  const tSize label = GetLabel().IsEmpty() ? tSize{} : LabelSize();
  const int line = place.top + label.height / 2;
  const tRect frame{place.left, line, place.right, place.bottom};
  if (label.height == 0) return canvas.DrawBox(frame, kBoxGroup);
  // Around the label: painted over, the gap would show on a see-through window.
  const tRect clip = canvas.ClipRect();
  const int gapLeft = place.left + kIndent - 4, gapRight = place.left + kIndent + label.width + 4;
  for (const tRect& part :
       {tRect{frame.left, line, gapLeft - 1, line}, tRect{gapRight + 1, line, frame.right, line},
        tRect{frame.left, line + 1, frame.right, frame.bottom}}) {
    if (part.And(clip).IsEmpty()) continue;
    canvas.SetClipRect(part.And(clip));
    canvas.DrawBox(frame, kBoxGroup);
  }
  canvas.SetClipRect(clip);
  DrawLabel(canvas, place.left + kIndent, line + 1, kTextCapMiddle | kTextOutlined);
}
