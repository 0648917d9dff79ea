#include "ui/toolkit/push_button.h"

#include "ui/toolkit/control_look.h"

namespace {
constexpr int kMargin = 5;
}

tSize tPushButton::LabelRoom() const {
  return {place.Width() - 2 * kMargin, place.Height() - kMargin};
}

void tPushButton::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  int flags = kTextOnPoint;
  if (focus == tFocus::None || down) {
    canvas.DrawBox(place, down ? kBoxButtonDown : kBoxButton);
  } else {
    canvas.DrawBox(place, kBoxButton);
    DrawRowGround(canvas, place.Shrunk(1), focus);
    flags |= TextFlagsOf(focus, IsEnabled());
  }
  const int sink = down ? 1 : 0;
  DrawLabel(canvas, (place.left + place.right + 1) / 2 + sink,
            (place.top + place.bottom + 1) / 2 + sink, flags);
}

tAnswer tPushButton::OnKey(tKey key, bool pressed) {
  if (key != tKey::Ent) return tAnswer::NotMine;
  down = pressed;
  return pressed ? tAnswer::Taken : tAnswer::Activated;
}
