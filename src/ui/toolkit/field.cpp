#include "ui/toolkit/field.h"

#include <algorithm>

#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"

namespace {
// What a unit label beside the box is lined up with: it stands at y + 32 and is 25 high.
constexpr int kLabelLine = 24;
constexpr int kLowestWithLabel = 44;
constexpr int kMargin = 6;
}  // namespace

void tField::SetLabelColumn(int percent) {
  labelPercent = percent;
  SetLabel(tString(GetLabel()));
}

bool tField::HasLabelLine() const {
  return labelPercent == 0 && !GetLabel().IsEmpty() && place.Height() >= kLowestWithLabel;
}

tSize tField::LabelRoom() const {
  if (labelPercent > 0) return {place.Width() * labelPercent / 100 - kMargin, place.Height() - 4};
  return {place.Width(), kLabelLine - 4};
}

tRect tField::Box() const {
  tRect box = place;
  if (labelPercent > 0) box.left += place.Width() * labelPercent / 100;
  if (HasLabelLine()) box.top = std::max(place.top + kLabelLine - 2, place.bottom - 30);
  return box;
}

void tField::DrawField(tCanvas& canvas, tFocus focus) const {
  if (HasLabelLine()) {
    // Close to its box, so that it does not seem to belong to the field above.
    DrawLabel(canvas, place.left, Box().top - kLabelLine + 3, kTextRowTop | kTextOutlined);
  } else if (labelPercent > 0) {
    DrawLabel(canvas, place.left, (place.top + place.bottom) / 2 + 1,
              kTextCapMiddle | kTextOutlined);
  }
  DrawWell(canvas, Box(), focus, IsEnabled());
}

void tField::DrawValue(tCanvas& canvas, const tString& value, int roomAtRight) const {
  const tRect box = Box();
  const tFittedText shown = FitLine(value, Font(), box.Width() - 2 * kMargin - roomAtRight);
  canvas.SelectFont(shown.font);
  canvas.DrawText(box.left + kMargin, (box.top + box.bottom) / 2 + 1, shown.text,
                  kTextCapMiddle | (IsEnabled() ? 0 : kTextGreyed));
}
