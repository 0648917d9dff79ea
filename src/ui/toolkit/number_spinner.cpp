#include "ui/toolkit/number_spinner.h"

#include <algorithm>
#include <cmath>

#include "core/text/number_text.h"
#include "ui/toolkit/control_look.h"

namespace {
constexpr int kArrowRoom = 20;
constexpr int kFullCircle = 360;
}  // namespace

void tNumberSpinner::SetRange(int from, int to, int by) {
  min = from;
  max = to;
  step = std::max(by, 1);
  SetValue(value);
}

void tNumberSpinner::SetValue(int to) {
  if (min <= max) {
    value = std::clamp(to, min, max);
    return;
  }
  value = (to % kFullCircle + kFullCircle) % kFullCircle;
  // In the gap between the two ends the nearer one counts.
  if (value > max && value < min) value = value - max < min - value ? max : min;
}

bool tNumberSpinner::Step(int by) {
  const int was = value;
  if (min > max) {
    const int length = max + kFullCircle - min;
    const int at = (value - min + kFullCircle) % kFullCircle + by * step;
    if (!wraps && (at < 0 || at > length)) return false;
    value = (min + (at + length + 1) % (length + 1)) % kFullCircle;
  } else if (wraps && (value + by * step > max || value + by * step < min)) {
    value = by > 0 ? min : max;
  } else {
    SetValue(value + by * step);
  }
  return value != was;
}

void tNumberSpinner::BeginEdit() {
  before = value;
  tField::BeginEdit();
}

void tNumberSpinner::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawField(canvas, focus);
  DrawValue(canvas, DecimalText(value / std::pow(10.0, decimals), decimals), kArrowRoom);
  const tRect box = Box();
  const int middle = (box.top + box.bottom) / 2;
  const int colour = !IsEnabled() ? kColourGreyedText
                     : editing    ? kColourSelectedGround
                                  : kColourText;
  DrawArrowHead(canvas, {box.right - kArrowRoom / 2, middle - 6}, 0, 5, colour);
  DrawArrowHead(canvas, {box.right - kArrowRoom / 2, middle + 6}, 180, 5, colour);
}

tAnswer tNumberSpinner::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent || (key == tKey::Exit && editing)) {
    if (pressed) return tAnswer::Taken;
    if (!editing) {
      BeginEdit();
      return tAnswer::Taken;
    }
    EndEdit();
    if (key == tKey::Exit) value = before;
    return tAnswer::Changed;
  }
  if (!editing) return tAnswer::NotMine;
  if (!pressed) return tAnswer::Taken;
  if (key == tKey::Left || key == tKey::Right) return tAnswer::Refused;
  return Step(key == tKey::Up ? 1 : -1) ? tAnswer::Changed : tAnswer::Refused;
}
