#include "graphics/figure.h"

#include <cmath>
#include <numbers>

void tFigure::BeginContour() { fresh = true; }

void tFigure::Add(double x, double y) {
  points.push_back({x + 0.5, y + 0.5, fresh});
  fresh = false;
}

void tFigure::AddArc(double x, double y, double radiusX, double radiusY, double from, double to) {
  // Short enough that the chords leave the arc by less than a twentieth of a pixel.
  const double radius = std::max({radiusX, radiusY, 0.5});
  const double turns = std::fabs(to - from) / (2 * std::numbers::pi);
  const int steps = std::clamp(static_cast<int>(turns * 10 * std::sqrt(radius)) + 2, 3, 720);
  // Each corner is the one before, turned by the same angle: that takes no sine for every corner.
  const double angle = (to - from) / steps, turnX = std::cos(angle), turnY = std::sin(angle);
  double unitX = std::cos(from), unitY = std::sin(from);
  for (int i = 0; i <= steps; ++i) {
    Add(x + radiusX * unitX, y + radiusY * unitY);
    const double before = unitX;
    unitX = before * turnX - unitY * turnY;
    unitY = before * turnY + unitY * turnX;
  }
}

void tFigure::AddEllipse(double x, double y, double radiusX, double radiusY, bool hole) {
  BeginContour();
  const double turn = 2 * std::numbers::pi;
  AddArc(x, y, radiusX, radiusY, hole ? turn : 0, hole ? 0 : turn);
}

tInkMask& tFigure::Prepare(const tRect& clip) const {
  static thread_local tInkMask mask;
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
  for (const auto& p : points) {
    left = std::min(left, p.x);
    top = std::min(top, p.y);
    right = std::max(right, p.x);
    bottom = std::max(bottom, p.y);
  }
  const auto whole = [](double v) { return static_cast<int>(std::clamp(v, -1e9, 1e9)); };
  mask.Begin(clip.And({whole(std::floor(left)), whole(std::floor(top)), whole(std::ceil(right)),
                       whole(std::ceil(bottom))}));
  std::size_t first = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    if (points[i].first) first = i;
    const bool last = i + 1 == points.size() || points[i + 1].first;
    const auto& to = last ? points[first] : points[i + 1];
    mask.AddEdge(points[i].x, points[i].y, to.x, to.y);
  }
  return mask;
}

void tFigure::Fill(const tRaster& raster, tPixel colour) const {
  ForEachRun(raster.clip,
             [&](int y, int from, int to, int ink) { raster.MixRow(y, from, to, colour, ink); });
}
