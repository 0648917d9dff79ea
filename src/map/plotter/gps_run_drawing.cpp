#include "map/plotter/gps_run_drawing.h"

#include "core/kernel_lock.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "graphics/callout.h"
#include "graphics/colours.h"
#include "nav/present.h"

namespace {

constexpr int kRunColours[] = {kRed, kBlue, kMagenta, kGreen, kCyan, kBlack};

tString Describe(const tGpsRunPoint& point) {
  const tGpsTime now = PresentNow().time;
  const std::int32_t zone = now.local.ToSeconds() - now.utc.ToSeconds();
  const tMeasure& speed = kUnitSettings.Load().Speed();
  return FormatTime(tDateTime(point.time + zone), kDateTimeFormats.Load().time, true) + "\n" +
         DecimalText(point.speed * speed.factor, 1) + " " + Tr(speed.name) + "\n" +
         DecimalText(point.course, 0) + "°";
}

}  // namespace

void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll, int marked) {
  const std::vector<tGpsRunPoint> points = GpsRuns().GetPoints();
  const tScreenPoint corner = tScreenPoint{area.left, area.top} - scroll;  // of the picture
  canvas->PushState();
  canvas->SetClipRect(area);
  std::size_t run = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    KernelSafePoint();
    if (i == 0 || points[i].isStart) {
      canvas->SetColor(kSlotLine, kRunColours[run++ % std::size(kRunColours)]);
      continue;
    }
    const auto way = view.ProjectSegment(points[i - 1].position, points[i].position);
    if (way) canvas->DrawLine(way->start + corner, way->end + corner, kLine3);
  }

  if (marked >= 0 && marked < static_cast<int>(points.size())) {
    if (const auto pixel = view.WorldToScreenIfNear(points[marked].position)) {
      constexpr int kRadius = 5;
      const tScreenPoint at = *pixel + corner;
      canvas->DrawCircle(at.x, at.y, kRadius);
      DrawTextCallout(canvas, Describe(points[marked]),
                      {at.x - kRadius, at.y - kRadius, at.x + kRadius, at.y + kRadius});
    }
  }
  canvas->PopState();
}
