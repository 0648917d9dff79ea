#include "ui/toolkit/group_box.h"

namespace {
constexpr int kIndent = 8;
}

tSize tGroupBox::LabelRoom() const { return {place.Width() - 2 * kIndent - 4, 24}; }

void tGroupBox::Draw(tCanvas& canvas, tFocus) {
  if (!IsVisible()) return;
  const tSize label = GetLabel().IsEmpty() ? tSize{} : LabelSize();
  const int line = place.top + label.height / 2;
  canvas.DrawBox(place.left, line, place.right, place.bottom, kBoxGroup);
  if (label.height == 0) return;
  canvas.DrawBox(place.left + kIndent - 4, line, place.left + kIndent + label.width + 4, line);
  DrawLabel(canvas, place.left + kIndent, line + 1, kTextCapMiddle | kTextOutlined);
}
