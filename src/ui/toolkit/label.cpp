#include "ui/toolkit/label.h"

void tLabel::Draw(tCanvas& canvas, tFocus) {
  if (!IsVisible()) return;
  const int flags = kTextRowTop | kTextOutlined;
  switch (align) {
    case tAlign::Left:
      return DrawLabel(canvas, place.left, place.top, flags);
    case tAlign::Centre:
      return DrawLabel(canvas, (place.left + place.right) / 2, place.top, flags | kTextCentred);
    case tAlign::Right:
      return DrawLabel(canvas, place.right, place.top, flags | kTextRight);
  }
}
