#include "ui/toolkit/check_box.h"

#include "ui/toolkit/control_look.h"
#include "ui/toolkit/popup_look.h"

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
  DrawCheckMark(canvas, box, checked, IsEnabled());
  DrawLabel(canvas, place.left + kTextFrom, middle + 1, kTextCapMiddle | TextFlagsOnPopup(focus));
}

tAnswer tCheckBox::OnKey(tKey key, bool pressed) {
  if (key != tKey::Ent) return tAnswer::NotMine;
  if (pressed) return tAnswer::Taken;
  Toggle();
  return tAnswer::Changed;
}
