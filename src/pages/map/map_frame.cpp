#include "pages/map/map_frame.h"

#include <cstdlib>

std::optional<tScreenPoint> tMapFrame::ToScreen(const tMercatorPoint& place) const {
  const auto pixel = view.WorldToScreenIfNear(place);
  return pixel ? FromPicture({pixel->x, pixel->y}) : std::nullopt;
}

std::optional<tScreenPoint> tMapFrame::FromPicture(tPlanePoint pixel) const {
  constexpr int kFurthest = 2000;
  if (std::abs(pixel.x) > kFurthest || std::abs(pixel.y) > kFurthest) return std::nullopt;
  tScreenPoint inArea = tScreenPoint(pixel.x, pixel.y) - scroll;
  if (!view.FlatToPerspective(inArea)) return std::nullopt;
  return inArea + Corner();
}

tScreenPoint tMapFrame::ToPicture(tScreenPoint onScreen) const {
  tScreenPoint inArea = onScreen - Corner();
  view.PerspectiveToFlat(inArea);
  return inArea + scroll;
}

tMercatorPoint tMapFrame::ToWorld(tScreenPoint onScreen) const {
  return view.ScreenToWorld(ToPicture(onScreen));
}

void tMapFrame::DrawSegment(tCanvas& canvas, const tMercatorPoint& from, const tMercatorPoint& to,
                            int style) const {
  const auto line = view.ProjectSegment(from, to);
  if (!line) return;
  // A tilted view may have no place for the ends: the line then stops where it still has one.
  const auto endNear = [&](tScreenPoint end, tScreenPoint other) -> std::optional<tScreenPoint> {
    constexpr int kTries = 128;
    const tScreenPoint way = other - end;
    for (int i = 0; i <= kTries; ++i) {
      const auto at = FromPicture({end.x + way.x * i / kTries, end.y + way.y * i / kTries});
      if (at) return at;
    }
    return std::nullopt;
  };
  const auto start = endNear(line->start, line->end), end = endNear(line->end, line->start);
  if (start && end) canvas.DrawLine(*start, *end, style);
}
