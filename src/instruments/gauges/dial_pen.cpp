#include "instruments/gauges/dial_pen.h"

#include <cmath>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "graphics/canvas.h"
#include "graphics/display.h"

tDialPen::tDialPen(tCanvas& canvas, double x, double y) : x(x), y(y) {
  if (const tDrawState* surface = tDrawState::Of(canvas.GetSurface())) raster = surface->Raster();
}

void tDialPen::Fill(const tFigure& figure, int colour) const {
  if (!raster.clip.IsEmpty()) figure.Fill(raster, tDisplay::LogicalPixel(colour));
}

void tDialPen::Ring(double inner, double outer, int colour) const {
  if (outer <= std::max(inner, 0.0)) return;
  tFigure ring;
  ring.AddEllipse(x, y, outer, outer);
  if (inner > 0) ring.AddEllipse(x, y, inner, inner, true);
  // It may be as large as the screen.
  constexpr int kRowsAtOnce = 100;
  for (tDialPen band = *this; band.raster.clip.top <= raster.clip.bottom;
       band.raster.clip.top += kRowsAtOnce) {
    band.raster.clip.bottom = std::min(band.raster.clip.top + kRowsAtOnce - 1, raster.clip.bottom);
    band.Fill(ring, colour);
    KernelSafePoint();
  }
}

void tDialPen::Sector(double inner, double outer, double from, double to, int colour) const {
  const double first = (from - 90) * kRadiansPerDegree, last = (to - 90) * kRadiansPerDegree;
  tFigure sector;
  sector.AddArc(x, y, outer, outer, first, last);
  sector.AddArc(x, y, inner, inner, last, first);
  Fill(sector, colour);
}

void tDialPen::Spoke(double degrees, double inner, double outer, double width, int colour) const {
  const double half = width / 2;
  const tSpot corners[] = {{inner, -half}, {outer, -half}, {outer, half}, {inner, half}};
  Shape(degrees, corners, colour);
}

void tDialPen::AddContour(tFigure& figure, double degrees, std::span<const tSpot> corners) const {
  const double s = std::sin(degrees * kRadiansPerDegree), c = std::cos(degrees * kRadiansPerDegree);
  figure.BeginContour();
  for (const tSpot& at : corners) {
    figure.Add(x + at.out * s + at.aside * c, y - at.out * c + at.aside * s);
  }
}

void tDialPen::Shape(double degrees, std::span<const tSpot> corners, int colour) const {
  tFigure shape;
  AddContour(shape, degrees, corners);
  Fill(shape, colour);
}

void tDialPen::Outline(double degrees, std::span<const tSpot> corners, double width,
                       int colour) const {
  tFigure edges;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const tSpot a = corners[i], b = corners[(i + 1) % corners.size()];
    const double length = std::hypot(b.out - a.out, b.aside - a.aside);
    if (length == 0) continue;
    const double out = (b.aside - a.aside) / length * width / 2;
    const double aside = (a.out - b.out) / length * width / 2;
    const tSpot edge[] = {{a.out + out, a.aside + aside},
                          {b.out + out, b.aside + aside},
                          {b.out - out, b.aside - aside},
                          {a.out - out, a.aside - aside}};
    AddContour(edges, degrees, edge);
  }
  Fill(edges, colour);
}

tScreenPoint tDialPen::PixelAt(double degrees, double radius) const {
  const double angle = degrees * kRadiansPerDegree;
  return {RoundToInt32(x + radius * std::sin(angle)), RoundToInt32(y - radius * std::cos(angle))};
}
