#include "pages/map/map_cursor.h"

namespace {
constexpr int kEdge = 50;
}

bool tMapCursor::Move(tArrow arrow, const tRect& room) {
  isHeld[static_cast<int>(arrow)] = true;
  const int pixels = step / 4;
  step = std::min(step + 1, kLastStep);
  const tRect inner = room.Shrunk(kEdge);
  switch (arrow) {
    case tArrow::Up:
      return (at -= {0, pixels}).y < inner.top;
    case tArrow::Down:
      return (at += {0, pixels}).y > inner.bottom;
    case tArrow::Left:
      return (at -= {pixels, 0}).x < inner.left;
    case tArrow::Right:
      return (at += {pixels, 0}).x > inner.right;
  }
  return false;
}

void tMapCursor::Release(tArrow arrow) {
  isHeld[static_cast<int>(arrow)] = false;
  const int across = static_cast<int>(arrow < tArrow::Left ? tArrow::Left : tArrow::Up);
  if (!isHeld[across] && !isHeld[across + 1]) step = kFirstStep;
}

bool tMapCursor::IsNearEdge(const tRect& room) const {
  return !room.Shrunk(kEdge).Contains(at.x, at.y);
}
