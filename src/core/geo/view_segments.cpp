#include <cstdlib>

#include "core/geo/rounding.h"
#include "core/geo/view_transform.h"

namespace {

/** `moved` lies nearly a turn away from `fixed`: brings it to the near side. */
void MoveATurnTowards(int32_t fixed, int32_t& moved) {
  moved += fixed < moved ? -kMercatorPeriod : kMercatorPeriod;
}

int32_t Pixels(double metres, float scale) {
  return RoundFloatToInt32(static_cast<float>(metres * scale));
}

}  // namespace

bool tViewTransform::ClipRelativeSegment(tMercatorPoint& start, tMercatorPoint& end) const {
  tPlanePoint a{start.x, start.y}, b{end.x, end.y};
  if (!ClipSegment(a, b, worldSize.width, worldSize.height)) return false;
  start = {a.y, a.x};
  end = {b.y, b.x};
  return true;
}

bool tViewTransform::ClipToScreen(tPlanePoint& start, tPlanePoint& end) const {
  return ClipSegment(start, end, screenSize.x - 1, screenSize.y - 1);
}

bool tViewTransform::ClipToScreenMargin(tPlanePoint& start, tPlanePoint& end) const {
  const int32_t marginX = screenSize.x / 2, marginY = screenSize.y / 2;
  tPlanePoint a{start.x + marginX, start.y + marginY}, b{end.x + marginX, end.y + marginY};
  if (!ClipSegment(a, b, 2 * marginX + screenSize.x - 1, 2 * marginY + screenSize.y - 1)) {
    return false;
  }
  start = {a.x - marginX, a.y - marginY};
  end = {b.x - marginX, b.y - marginY};
  return true;
}

std::optional<tScreenSegment> tViewTransform::ProjectRelativeSegment(tMercatorPoint start,
                                                                     tMercatorPoint end) const {
  if (!ClipRelativeSegment(start, end)) return std::nullopt;
  return tScreenSegment{RelativeToScreen(start), RelativeToScreen(end)};
}

std::optional<tScreenSegment> tViewTransform::ProjectSegment(const tMercatorPoint& start,
                                                             const tMercatorPoint& end) const {
  tMercatorPoint a = ToRelative(start), b = ToRelative(end);
  if (std::abs(a.x - b.x) > kMercatorMaxX) {
    // One end is given a turn away. The one nearer to the middle of the view is right.
    const int32_t centre = worldSize.width / 2;
    if (std::abs(b.x - centre) < std::abs(a.x - centre)) {
      MoveATurnTowards(b.x, a.x);
    } else {
      MoveATurnTowards(a.x, b.x);
    }
  }
  return ProjectRelativeSegment(Rotate(a), Rotate(b));
}

std::array<std::optional<tScreenSegment>, 2> tViewTransform::ProjectSegmentWrapped(
    const tMercatorPoint& start, const tMercatorPoint& end) const {
  tMercatorPoint a = SubtractOrigin(start), b = SubtractOrigin(end);
  const auto project = [&] { return ProjectRelativeSegment(Rotate(a), Rotate(b)); };
  const auto asItIs = project();
  const bool isWest = a.x < 0 || b.x < 0;
  if (!isWest && a.x <= worldSize.width && b.x <= worldSize.width) return {asItIs, std::nullopt};
  a.x += isWest ? kMercatorPeriod : -kMercatorPeriod;
  b.x += isWest ? kMercatorPeriod : -kMercatorPeriod;
  return {asItIs, project()};
}

tViewTransform::tDirection tViewTransform::ProjectSegmentDelta(const tMercatorPoint& start,
                                                               const tMercatorPoint& end) const {
  const tMercatorPoint a = Rotate(ToRelative(start)), b = Rotate(ToRelative(end));
  const auto rowsDown = [this](double metres) { return Pixels(metres, scaleY); };
  return {
      {Pixels(a.x, scaleX), rowsDown(static_cast<double>(worldSize.height) - a.y)},
      {Pixels(static_cast<double>(b.x) - a.x, scaleX), rowsDown(static_cast<double>(a.y) - b.y)}};
}
