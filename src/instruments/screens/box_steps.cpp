#include "instruments/screens/box_steps.h"

#include <utility>

bool MoveBox(tOverlay& box, int dx, int dy, const tRect& area) {
  const tRect at = box.Rect();
  const int x = at.left + box.width / 2, y = at.top + box.height / 2;
  const tRect bound =
      box.IsDigital() ? tRect{at.left, at.top, at.right + 1, at.bottom + 1} : tRect{x, y, x, y};
  // Only the side that leads counts: a box that lies outside can be brought back.
  const bool fits = dx > 0   ? bound.right + dx <= area.right
                    : dx < 0 ? bound.left + dx >= area.left
                    : dy > 0 ? bound.bottom + dy <= area.bottom
                             : bound.top + dy >= area.top;
  if (!fits) return false;
  box.x += std::exchange(box.shiftX, 0) + dx;
  box.y += std::exchange(box.shiftY, 0) + dy;
  box.Set(tOverlay::kUserPosition, true);
  return true;
}

bool ResizeBox(tOverlay& box, int dx, int dy, const tRect& area) {
  constexpr int kTooSmall = 20, kMargin = 5;
  if (box.style == tOverlayStyle::Dial) dx = dy = dx + dy;
  const auto fits = [](int first, int length, int step, int last) {
    if (step == 0) return true;
    return step > 0 ? first + length + step + kMargin < last : length + step > kTooSmall;
  };
  const tRect at = box.Rect();
  if (!fits(at.left, box.width, dx, area.right) || !fits(at.top, box.height, dy, area.bottom)) {
    return false;
  }
  box.width += dx;
  box.height += dy;
  return true;
}
