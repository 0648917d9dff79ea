#include "nav/navigator/trail_drawing.h"

#include "graphics/canvas.h"
#include "graphics/display.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** Dark colours would drown in the night's water. */
int ShownColour(int colour) {
  if (!tDisplay::IsNight()) return colour;
  if (colour == kBlack) return kWhite;
  if (colour == kDarkGray) return kLightGray;
  return colour <= kYellow ? colour - kBlue + kLightBlue : colour;
}

}  // namespace

int SetTrailStyle(tCanvas& canvas, const tTrailStyle& style) {
  constexpr int kPatternLength = 16;
  canvas.SetColor(kSlotLine, ShownColour(style.colour));
  canvas.SetColor(kSlotFill, ShownColour(style.colour));
  canvas.SetColor(kSlotGap, kNoColour);
  if (style.pattern == DefaultTrailPattern()) return kLine3;
  canvas.SetFillPattern(style.pattern, kPatternLength);
  return kLinePatterned3;
}

void DrawTrailEnd(tCanvas& canvas, const tViewTransform& view, const tMercatorPoint& point) {
  constexpr int kRadius = 3;
  if (const auto at = view.WorldToScreenIfNear(point))
    canvas.DrawCircle(at->x, at->y, kRadius, kDisc);
}

void DrawTrailPoints(const tPlotRequest& picture, int trail, const tTrailPoints& points) {
  const tDataStorageProxy store;
  if (!store->GetTrailVisible(trail)) return;
  tCanvas canvas;
  canvas.Attach(picture.surface);
  canvas.PushState();
  const int line = SetTrailStyle(canvas, store->GetTrailStyle(trail));
  for (int i = 1; i < points.Count(); ++i) {
    const tMercatorPoint &from = points.points[i - 1], &to = points.points[i];
    if (!points.IsConnected(i)) {
      DrawTrailEnd(canvas, picture.view, from);
      DrawTrailEnd(canvas, picture.view, to);
    } else if (const auto segment = picture.view.ProjectSegment(from, to)) {
      canvas.DrawLine(segment->start, segment->end, line);
    }
  }
  canvas.PopState();
}
