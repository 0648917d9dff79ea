#include "map/plotter/gps_run_drawing.h"

#include "core/kernel_lock.h"
#include "graphics/colours.h"
#include "userdata/gps_runs.h"

namespace {

constexpr int kRunColours[] = {kRed, kBlue, kMagenta, kGreen, kCyan, kBlack};

/** Nobody knows the way between two points that are so many times further apart than others. */
constexpr std::int32_t kGap = 5;

}  // namespace

void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll) {
  const tScreenPoint corner = tScreenPoint{area.left, area.top} - scroll;  // of the picture
  canvas->PushState();
  canvas->SetClipRect(area);
  GpsRuns().ReadPoints([&](std::span<const tGpsRunPoint> points) {
    std::size_t run = 0;
    std::int32_t shortest = 0;  // seconds from one point of the run to the next
    for (std::size_t i = 0; i < points.size(); ++i) {
      KernelSafePoint();
      if (i == 0 || points[i].isStart) {
        canvas->SetColor(kSlotLine, kRunColours[run++ % std::size(kRunColours)]);
        shortest = std::numeric_limits<std::int32_t>::max() / kGap;
        continue;
      }
      const std::int32_t seconds = std::max(points[i].time - points[i - 1].time, 1);
      shortest = std::min(shortest, seconds);
      if (seconds >= kGap * shortest) continue;
      const auto way = view.ProjectSegment(points[i - 1].position, points[i].position);
      if (way && way->start != way->end)
        canvas->DrawLine(way->start + corner, way->end + corner, kLine3);
    }
  });
  canvas->PopState();
}
