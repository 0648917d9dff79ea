#include "instruments/overlays/overlay_layout.h"

namespace {

constexpr int kGap = 5;

/** A figure stays whole, a gauge at least half. */
void KeepOnPage(tOverlay& box, const tRect& page) {
  const auto wayBack = [&](int first, int length, int pageFirst, int pageLast) {
    const int from = box.IsDigital() ? first : first + length / 2;
    const int to = box.IsDigital() ? first + length : from;
    return std::max(std::min(pageLast + 1 - to, 0), pageFirst - from);
  };
  box.shiftX = box.shiftY = 0;
  const tRect at = box.Rect();
  box.shiftX = wayBack(at.left, box.width, page.left, page.right);
  box.shiftY = wayBack(at.top, box.height, page.top, page.bottom);
}

/** Gauges may lie over each other, as the hands of one instrument do. */
bool IsInTheWay(const tOverlay& placed, const tOverlay& box) {
  if (!placed.Has(tOverlay::kUserPosition) || !placed.Has(tOverlay::kVisible)) return false;
  if (!placed.IsDigital() && !box.IsDigital()) return false;
  return !placed.Rect().Shrunk(1 - kGap).And(box.Rect()).IsEmpty();
}

/** The boxes of one corner. Ways count from that corner into the area. */
class tColumns {
 public:
  void Place(tOverlay& box, std::span<const tOverlay> all, const tRect& area) {
    const bool fromRight = box.Has(tOverlay::kAnchorRight);
    const bool fromBottom = box.Has(tOverlay::kAnchorBottom);
    // Each round gets further, down the column or on to the next; this many end a hopeless search.
    for (int round = 0; round < 100; ++round) {
      if (along > kGap && along + box.height + kGap >= area.Height()) BeginNextColumn();
      box.shiftX = box.shiftY = 0;
      box.x = fromRight ? area.right - across : area.left + across;
      box.y = fromBottom ? area.bottom - along : area.top + along;
      const auto other =
          std::ranges::find_if(all, [&](auto& placed) { return IsInTheWay(placed, box); });
      if (other == all.end()) break;
      const tRect taken = other->Rect();
      along = kGap + (fromBottom ? area.bottom - taken.top : taken.bottom + 1 - area.top);
      blocked = std::max(blocked, other->width);
    }
    along += box.height + kGap;
    widest = std::max({widest, box.width, box.room});
  }

 private:
  void BeginNextColumn() {
    across += (widest > 0 ? widest : blocked) + kGap;
    along = kGap;
    widest = blocked = 0;
  }

  int across = kGap, along = kGap;
  int widest = 0;   // of the column's boxes
  int blocked = 0;  // and of those that it had to go round
};

}  // namespace

void AnchorOverlays(std::span<tOverlay> overlays, int corners) {
  for (int i = 0; tOverlay & box : overlays) {
    const int corner = i++ % std::max(corners, 1) % 4;
    box.Set(tOverlay::kAnchorRight, corner % 2 != 0);
    box.Set(tOverlay::kAnchorBottom, corner >= 2);
  }
}

void LayoutOverlays(std::span<tOverlay> overlays, const tRect& area, const tRect& page) {
  for (tOverlay& box : overlays) {
    if (box.Has(tOverlay::kVisible) && box.Has(tOverlay::kUserPosition)) KeepOnPage(box, page);
  }
  tColumns columns[2][2];
  for (tOverlay& box : overlays) {
    if (!box.Has(tOverlay::kVisible) || box.Has(tOverlay::kUserPosition)) continue;
    columns[box.Has(tOverlay::kAnchorBottom)][box.Has(tOverlay::kAnchorRight)].Place(box, overlays,
                                                                                     area);
    KeepOnPage(box, area);  // those of an overfull page pile up at its edge
  }
}
