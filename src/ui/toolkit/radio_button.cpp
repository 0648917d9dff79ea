#include "ui/toolkit/radio_button.h"

#include "ui/toolkit/control_look.h"
#include "ui/toolkit/popup_look.h"

namespace {
constexpr int kRadius = 8;
constexpr int kTextFrom = 26;
}  // namespace

tSize tRadioButton::LabelRoom() const { return {place.Width() - kTextFrom - 3, place.Height()}; }

void tRadioButton::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawRowGround(canvas, place, focus);
  const tScreenPoint middle{place.left + 3 + kRadius, (place.top + place.bottom) / 2};
  canvas.SetLogicalColor(kSlotLine, IsEnabled() ? kColourSubdued : kColourGreyedText);
  canvas.SetLogicalColor(kSlotFill, IsEnabled() ? kColourPage : kColourWindow);
  canvas.DrawCircle(middle.x, middle.y, kRadius, kDiscOutlined);
  if (selected) {
    canvas.SetLogicalColor(kSlotFill, IsEnabled() ? kColourText : kColourGreyedText);
    canvas.DrawCircle(middle.x, middle.y, kRadius - 4, kDisc);
  }
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  canvas.SetLogicalColor(kSlotLine, kColourText);
  DrawLabel(canvas, place.left + kTextFrom, middle.y + 1, kTextCapMiddle | TextFlagsOnPopup(focus));
}

tAnswer tRadioButton::OnKey(tKey key, bool pressed) {
  if (key != tKey::Ent) return tAnswer::NotMine;
  if (pressed) return tAnswer::Taken;
  selected = true;
  return tAnswer::Changed;
}
