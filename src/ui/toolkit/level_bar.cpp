#include "ui/toolkit/level_bar.h"

#include "ui/toolkit/control_look.h"

void tLevelBar::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawWell(canvas, place, focus, IsEnabled());
  const tRect inner = place.Shrunk(3);
  const auto levelY = [&](int level) { return inner.bottom + 1 - WayTo(level, inner.Height()); };
  const int top = levelY(value);
  if (top <= inner.bottom) {
    canvas.SetLogicalColor(kSlotFill, IsEnabled() ? kColourSelectedGround : kColourGreyedText);
    canvas.DrawBox(inner.left, top, inner.right, inner.bottom);
    canvas.SetLogicalColor(kSlotFill, kColourWindow);
  }
  if (marker > min && marker <= max) {
    canvas.SetLogicalColor(kSlotLine, kColourHighlight);
    canvas.DrawLine(inner.left, levelY(marker), inner.right, levelY(marker), kLine2);
    canvas.SetLogicalColor(kSlotLine, kColourText);
  }
}

tAnswer tLevelBar::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent) {
    if (pressed) return tAnswer::Taken;
    editing = !editing;
    return editing ? tAnswer::Taken : tAnswer::Changed;
  }
  if (!editing || key == tKey::Exit) return tAnswer::NotMine;
  if (!pressed) return tAnswer::Taken;
  if (key == tKey::Left || key == tKey::Right) return tAnswer::Refused;
  return MoveBy(key == tKey::Up ? 1 : -1) ? tAnswer::Changed : tAnswer::Refused;
}
