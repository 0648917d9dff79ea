#include "map/plotter/gps_run_drawing.h"

#include "core/kernel_lock.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "graphics/colours.h"
#include "map/plotter/pointer_callout.h"
#include "nav/gps/gps.h"

namespace {

constexpr int kRunColours[] = {kRed, kBlue, kMagenta, kGreen, kCyan, kBlack};

tString Describe(const tGpsRunPoint& point) {
  const tMeasure& speed = kUnitSettings.Load().Speed();
  return FormatTime(tDateTime(GPS().LocalAt(point.time)), kDateTimeFormats.Load().time, true) +
         "\n" + DecimalText(point.speed * speed.factor, 1) + " " + Tr(speed.name) + "\n" +
         DecimalText(point.course, 0) + "°";
}

}  // namespace

void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll, int marked) {
  const tScreenPoint corner = tScreenPoint{area.left, area.top} - scroll;  // of the picture
  canvas->PushState();
  canvas->SetClipRect(area);
  std::optional<tGpsRunPoint> told;
  GpsRuns().ReadPoints([&](std::span<const tGpsRunPoint> points) {
    if (marked >= 0 && marked < std::ssize(points)) told = points[marked];
    std::size_t run = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
      KernelSafePoint();
      if (i == 0 || points[i].isStart) {
        canvas->SetColor(kSlotLine, kRunColours[run++ % std::size(kRunColours)]);
        continue;
      }
      const auto way = view.ProjectSegment(points[i - 1].position, points[i].position);
      if (way && way->start != way->end)
        canvas->DrawLine(way->start + corner, way->end + corner, kLine3);
    }
  });

  if (const auto pixel = told ? view.WorldToScreenIfNear(told->position) : std::nullopt) {
    constexpr int kRadius = 5, kFont = 12;
    const tScreenPoint at = *pixel + corner;
    canvas->DrawCircle(at.x, at.y, kRadius);
    DrawCallout(*canvas, at, Describe(*told), kFont, kBlack, kLightYellow);
  }
  canvas->PopState();
}
