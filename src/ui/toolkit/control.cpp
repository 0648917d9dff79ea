#include "ui/toolkit/control.h"

#include <algorithm>

#include "graphics/graphics.h"

namespace {
int Ascent(int font) {
  const tFontMetrics metrics = tGraphics::GetFontMetrics(font);
  return metrics.height - metrics.descent;
}
}  // namespace

void tControl::SetRect(const tRect& rect) {
  const bool resized = rect.Width() != place.Width() || rect.Height() != place.Height();
  place = rect;
  if (!resized) return;
  FitLabel();
  OnResize();
}

void tControl::MoveBy(int dx, int dy) {
  place = {place.left + dx, place.top + dy, place.right + dx, place.bottom + dy};
}

void tControl::SetLabel(const tString& text) {
  label = text;
  FitLabel();
}

void tControl::SetFont(int number) {
  if (number == font) return;
  font = number;
  FitLabel();
  OnResize();
}

void tControl::FitLabel() { fitted = FitInto(label, font, LabelRoom()); }

void tControl::DrawLabel(tCanvas& canvas, int x, int y, int flags) const {
  if (fitted.text.IsEmpty()) return;
  if (flags & kTextRowTop) {
    // Smaller letters stand on one line with those of the labels beside them.
    const int room = std::max(LabelRoom().height - fitted.size.height, 0);
    y += std::min(Ascent(font) - Ascent(fitted.font), room);
  }
  canvas.SelectFont(fitted.font);
  // On a see-through window the letters keep the window's colour around them.
  canvas.SetLogicalColor(kSlotTextOutline, kColourWindow);
  canvas.DrawText(x, y, fitted.text, flags | (enabled ? 0 : kTextGreyed));
}
