#include "map/chart_engine/surface/pen.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace chart {
namespace {

/** Eight pixels of each tDash, from the lowest bit. */
constexpr uint8_t kDashBits[] = {0xFF, 0x99, 0x49, 0xCC, 0x0F, 0xFF};

/** Half a wave: along the line and across it. */
constexpr tPoint kCrest[] = {{0, 0}, {0, 1}, {1, 2}, {2, 2}, {3, 2}, {4, 1}, {4, 0}};
constexpr int kCrestLength = 4, kCrestHeight = 2;

}  // namespace

void tPen::Dot(tPoint p) {
  if (stroke.dash != tDash::Solid) {
    if (kDashBits[static_cast<int>(stroke.dash)] >> ++phase % 8 & 1) surface.Plot(p, stroke.ink);
  } else if (stroke.width > 1) {
    const tPoint half{stroke.width - 1, stroke.width - 1};
    surface.FillBox({p - half, p + half}, stroke.ink);
  } else {
    surface.Plot(p, stroke.ink);
  }
}

bool tPen::Clip(tPoint& from, tPoint& to) const {
  const int more = stroke.dash == tDash::Wavy ? kCrestHeight : stroke.width - 1;
  const tBox box{{-more, -more}, surface.Size() + tPoint{more - 1, more - 1}};
  if (std::max(from.x, to.x) < box.low.x || std::min(from.x, to.x) > box.high.x ||
      std::max(from.y, to.y) < box.low.y || std::min(from.y, to.y) > box.high.y)
    return false;

  const double dx = double(to.x) - from.x, dy = double(to.y) - from.y;
  double enters = 0, leaves = 1;
  const auto between = [&](double start, double step, double low, double high) {
    if (step == 0) return;
    const double a = (low - start) / step, b = (high - start) / step;
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  };
  between(from.x, dx, box.low.x, box.high.x);
  between(from.y, dy, box.low.y, box.high.y);
  if (enters > leaves) return false;
  const auto at = [&, start = from](double part) {
    return tPoint{static_cast<int32_t>(std::lround(start.x + part * dx)),
                  static_cast<int32_t>(std::lround(start.y + part * dy))};
  };
  from = at(enters);
  to = at(leaves);
  return true;
}

void tPen::Steps(tPoint at, tPoint to) {
  const int dx = std::abs(to.x - at.x), dy = std::abs(to.y - at.y);
  const tPoint diagonal{to.x < at.x ? -1 : 1, to.y < at.y ? -1 : 1};
  const tPoint straight = dx >= dy ? tPoint{diagonal.x, 0} : tPoint{0, diagonal.y};
  const int along = std::max(dx, dy), across = std::min(dx, dy);
  for (int left = along, error = 2 * across - along; left > 0; --left) {
    Dot(at);
    at = at + (error < 0 ? straight : diagonal);
    error += 2 * (error < 0 ? across : across - along);
  }
}

void tPen::Wave(tPoint from, tPoint to) {
  const double length = std::hypot(to.x - from.x, to.y - from.y);
  const double cosine = (to.x - from.x) / length, sine = (to.y - from.y) / length;
  // The waves run on round corners: the line begins somewhere in a crest.
  const int begun = static_cast<int>(phase % (2 * kCrestLength));
  for (int crest = -begun, side = 1; crest <= length; crest += kCrestLength, side = -side) {
    for (const tPoint step : kCrest) {
      const int along = crest + step.x, across = side * step.y;
      if (along < 0 || along > length) continue;
      surface.Plot({static_cast<int32_t>(std::lround(from.x + along * cosine + across * sine)),
                    static_cast<int32_t>(std::lround(from.y + along * sine - across * cosine))},
                   stroke.ink);
    }
  }
  phase += static_cast<unsigned>(length);
}

void tPen::Line(tPoint from, tPoint to) {
  const tPoint end = to;
  if (!(surface.Contains(from) && surface.Contains(to)) && !Clip(from, to)) return;
  if (from == to) return Dot(from);
  if (stroke.dash == tDash::Wavy) return Wave(from, to);
  Steps(from, to);
  if (to != end) Dot(to);
}

void tPen::Polyline(std::span<const tPoint> points) {
  if (points.empty()) return;
  for (size_t i = 1; i < points.size(); ++i) Line(points[i - 1], points[i]);
  Dot(points.back());
}

void tPen::TwoWayPolyline(std::span<const tPoint> points) {
  if (points.empty() || stroke.dash != tDash::Solid || stroke.width > 1) return Polyline(points);
  for (size_t i = 1; i < points.size(); ++i) {
    // From the left, or when it is steep from the top.
    const tPoint from = points[i - 1], to = points[i], step = to - from;
    if (std::abs(step.y) < std::abs(step.x) ? step.x > 0 : step.y < 0) {
      Line(from, to);
    } else {
      Line(to, from);
      Dot(from);
    }
  }
  Dot(points.back());
}

void tPen::Arc(tPoint centre, int radius, double from, double to) {
  constexpr int kSteps = 200;
  constexpr double kStep = 2 * std::numbers::pi / kSteps;
  if (radius < 1) return;
  const long first = std::lround(from / kStep);
  const long steps = ((std::lround(to / kStep) - first) % kSteps + kSteps) % kSteps;
  std::vector<tPoint> points;
  for (long i = first; i <= first + steps; ++i) {
    const tPoint p =
        centre + tPoint{static_cast<int32_t>(std::lround(radius * std::cos(i * kStep))),
                        static_cast<int32_t>(std::lround(radius * std::sin(i * kStep)))};
    if (points.empty() || p != points.back()) points.push_back(p);
  }
  Polyline(points);
}

}  // namespace chart
