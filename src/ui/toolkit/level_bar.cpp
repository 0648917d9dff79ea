#include "ui/toolkit/level_bar.h"

#include <algorithm>

#include "ui/toolkit/control_look.h"

void tLevelBar::SetRange(int from, int to) {
  min = std::min(from, to);
  max = std::max(from, to);
  SetValue(value);
}

void tLevelBar::SetValue(int to) { value = std::clamp(to, min, max); }

void tLevelBar::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawWell(canvas, place, focus, IsEnabled());
  const tRect inner = place.Shrunk(3);
  const auto levelY = [&](int level) {
    const std::int64_t way = inner.Height();
    return inner.bottom + 1 - (max > min ? static_cast<int>(way * (level - min) / (max - min)) : 0);
  };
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
  const int was = value;
  SetValue(value + (key == tKey::Up ? step : -step));
  return value != was ? tAnswer::Changed : tAnswer::Refused;
}
