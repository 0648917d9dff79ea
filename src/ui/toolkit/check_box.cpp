#include "ui/toolkit/check_box.h"

#include "ui/toolkit/control_look.h"

namespace {
constexpr int kMark = 17;  // side of the square
constexpr int kTextFrom = 26;
}  // namespace

tSize tCheckBox::LabelRoom() const { return {place.Width() - kTextFrom - 3, place.Height()}; }

void tCheckBox::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawRowGround(canvas, place, focus);
  const int middle = (place.top + place.bottom) / 2;
  const tRect box = tRect::At({place.left + 3, middle - kMark / 2}, {kMark, kMark});
  DrawWell(canvas, box, tFocus::None, IsEnabled());
  if (checked) {
    canvas.SetLogicalColor(kSlotLine, IsEnabled() ? kColourText : kColourGreyedText);
    const tScreenPoint foot{box.left + 7, box.top + 12};
    canvas.DrawLine({foot.x - 4, foot.y - 4}, foot, kLine3);
    canvas.DrawLine(foot, {foot.x + 6, foot.y - 8}, kLine3);
    canvas.SetLogicalColor(kSlotLine, kColourText);
  }
  DrawLabel(canvas, place.left + kTextFrom, middle + 1, kTextCapMiddle | TextFlagsOf(focus, true));
}

tAnswer tCheckBox::OnKey(tKey key, bool pressed) {
  if (key != tKey::Ent) return tAnswer::NotMine;
  if (pressed) return tAnswer::Taken;
  Toggle();
  return tAnswer::Changed;
}
