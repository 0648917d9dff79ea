#include "ui/toolkit/slider.h"

#include <algorithm>

#include "ui/toolkit/control_look.h"

namespace {
constexpr int kLabelLine = 20;
constexpr int kKnobWidth = 12;
}  // namespace

tSize tSlider::LabelRoom() const { return {place.Width(), kLabelLine - 2}; }

void tSlider::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  tRect lower = place;
  if (!GetLabel().IsEmpty()) {
    DrawLabel(canvas, (place.left + place.right) / 2, place.top,
              kTextRowTop | kTextCentred | kTextOutlined);
    lower.top += kLabelLine;
  }
  const int middle = (lower.top + lower.bottom) / 2;
  const tRect track{lower.left + kKnobWidth / 2, middle - 3, lower.right - kKnobWidth / 2,
                    middle + 3};
  const int x = track.left + WayTo(value, track.Width() - 1);

  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(track, kBoxEdged);
  canvas.SetLogicalColor(kSlotFill, IsEnabled() ? kColourSelectedGround : kColourGreyedText);
  canvas.DrawBox(track.left + 1, track.top + 1, x, track.bottom - 1);

  const tRect knob{x - kKnobWidth / 2, std::max(middle - 11, lower.top), x + kKnobWidth / 2,
                   std::min(middle + 11, lower.bottom)};
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  canvas.DrawBox(knob, kBoxButton);
  DrawRowGround(canvas, knob.Shrunk(1), focus);
}

tAnswer tSlider::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent) {
    if (!pressed) editing = !editing;
    return tAnswer::Taken;
  }
  const bool upright = key == tKey::Up || key == tKey::Down;
  if (key == tKey::Exit || (upright && !editing)) return tAnswer::NotMine;
  if (!pressed) return tAnswer::Taken;
  return MoveBy(key == tKey::Right || key == tKey::Up ? 1 : -1) ? tAnswer::Changed
                                                                : tAnswer::Refused;
}
