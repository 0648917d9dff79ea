#include "map/plotter/gps_run_drawing.h"

#include "core/kernel_lock.h"
#include "graphics/colours.h"
#include "userdata/gps_runs.h"

namespace {

constexpr int kRunColours[] = {kRed, kBlue, kMagenta, kGreen, kCyan, kBlack};

std::int64_t SecondsBetween(const tGpsRunPoint& a, const tGpsRunPoint& b) {
  return std::int64_t{b.time} - a.time;
}

/** Nobody knows the way between two points that are much further apart in time than the others of their
 *  run, or whose time goes backwards, since the clock was set. */
void DrawRun(std::span<const tGpsRunPoint> run, tCanvas& canvas, const tViewTransform& view,
             tScreenPoint corner) {
  constexpr int kGap = 5;  // times the shortest
  std::int64_t shortest = std::numeric_limits<std::int32_t>::max();
  for (std::size_t i = 1; i < run.size(); ++i) {
    const std::int64_t seconds = SecondsBetween(run[i - 1], run[i]);
    if (seconds > 0) shortest = std::min(shortest, seconds);
  }
  for (std::size_t i = 1; i < run.size(); ++i) {
    KernelSafePoint();
    const std::int64_t seconds = SecondsBetween(run[i - 1], run[i]);
    if (seconds < 0 || seconds >= kGap * shortest) continue;
    const auto way = view.ProjectSegment(run[i - 1].position, run[i].position);
    if (way && way->start != way->end)
      canvas.DrawLine(way->start + corner, way->end + corner, kLine3);
  }
}

}  // namespace

void DrawGpsRuns(const tRef<tCanvas>& canvas, const tViewTransform& view, const tRect& area,
                 tScreenPoint scroll) {
  const tScreenPoint corner = tScreenPoint{area.left, area.top} - scroll;  // of the picture
  canvas->PushState();
  canvas->SetClipRect(area);
  GpsRuns().ReadPoints([&](std::span<const tGpsRunPoint> points) {
    for (std::size_t number = 0; !points.empty(); ++number) {
      const auto next = std::ranges::find_if(points.subspan(1), &tGpsRunPoint::isStart);
      canvas->SetColor(kSlotLine, kRunColours[number % std::size(kRunColours)]);
      DrawRun({points.begin(), next}, *canvas, view, corner);
      points = {next, points.end()};
    }
  });
  canvas->PopState();
}
