#include <cmath>
#include <numbers>

#include "graphics/canvas.h"
#include "graphics/figure.h"
#include "graphics/stroke.h"

namespace {

constexpr double kDegree = std::numbers::pi / 180;

/** What a circle consists of: a fill out to the radius, and an outline `width` pixels wide of which
 *  `outside` lie beyond it. */
struct tCircleLook {
  bool filled;
  double width;
  double outside;
};
constexpr tCircleLook kCircleLooks[] = {
    {false, 1, 0.5}, {false, 1, 0.5}, {false, 2, 1},  {false, 2, 2},
    {true, 0, 0.5},  {true, 1, 0.5},  {true, 2, 0.5}, {false, 3, 1.5},
};
constexpr int kCircleStyles = sizeof kCircleLooks / sizeof *kCircleLooks;

void FillRing(const tRaster& raster, int x, int y, double outerX, double outerY, double width,
              tPixel colour) {
  tFigure ring;
  ring.AddEllipse(x, y, outerX, outerY);
  if (outerX > width && outerY > width) {
    ring.AddEllipse(x, y, outerX - width, outerY - width, true);
  }
  ring.Fill(raster, colour);
}

/** An arc as a chain of short strokes, so that a pattern runs on along it. */
void DrawArcStrokes(const tRaster& raster, int x, int y, double radiusX, double radiusY,
                    double from, double to, const tStroke& stroke) {
  const double radius = std::max({radiusX, radiusY, 1.0});
  const int steps =
      std::clamp(static_cast<int>(std::fabs(to - from) * std::sqrt(radius) * 2) + 1, 1, 1440);
  const auto column = [&](double a) {
    return static_cast<int>(std::lround(x + radiusX * std::cos(a)));
  };
  const auto row = [&](double a) {
    return static_cast<int>(std::lround(y + radiusY * std::sin(a)));
  };
  int lastX = column(from), lastY = row(from);
  for (int i = 1; i <= steps; ++i) {
    const double angle = from + (to - from) * i / steps;
    const int nextX = column(angle), nextY = row(angle);
    DrawStroke(raster, lastX, lastY, nextX, nextY, stroke);
    lastX = nextX;
    lastY = nextY;
  }
}

/** Angles in radians, 0 to the right, growing clockwise. */
tFigure RingSector(int x, int y, double innerRadius, double outerRadius, double start, double end) {
  tFigure sector;
  sector.AddArc(x, y, outerRadius, outerRadius, start, end);
  if (innerRadius > 0) {
    sector.AddArc(x, y, innerRadius, innerRadius, end, start);
  } else {
    sector.Add(x, y);
  }
  return sector;
}

/** Both within one turn, `to` clockwise of `from`. */
struct tSweep {
  int from, to;
  tSweep(int a, int b) : from(a % 360), to(from + ((b % 360 - from) % 360 + 360) % 360) {}
};

}  // namespace

void tCanvas::DrawEllipse(int x, int y, int radiusX, int radiusY, int style) {
  if (!state || radiusX < 0 || radiusY < 0) return;
  const tRaster raster = state->Raster();
  x = Near(x);
  y = Near(y);
  radiusX = Near(radiusX);
  radiusY = Near(radiusY);
  if (style < 0 || style >= kCircleStyles) style = kCircle1;
  const tCircleLook look = kCircleLooks[style];
  const tPixel line = state->Colour(kSlotLine);
  const tPixel fill = state->Colour(kSlotFill);

  if (style == kCirclePatterned) {
    DrawArcStrokes(raster, x, y, radiusX, radiusY, -90 * kDegree, 270 * kDegree,
                   {1, line, state->Colour(kSlotGap), &state->settings.pattern});
    return;
  }
  if (look.filled) {
    // Under an outline the fill ends half way, so that none of it shows around the line.
    const double reach = look.outside - look.width / 2;
    tFigure disc;
    disc.AddEllipse(x, y, radiusX + reach, radiusY + reach);
    disc.Fill(raster, fill);
  }
  if (look.width > 0) {
    FillRing(raster, x, y, radiusX + look.outside, radiusY + look.outside, look.width, line);
  }
}

void tCanvas::DrawArc(int x, int y, int x1, int y1, int x2, int y2, int style) {
  if (!state) return;
  const double radius = std::hypot(double(x1) - x, double(y1) - y);
  const double from = std::atan2(double(y1) - y, double(x1) - x);
  double to = std::atan2(double(y2) - y, double(x2) - x);
  if (to <= from) to += 2 * std::numbers::pi;
  const int width = (style & 3) + 1;
  const tPixel colour = state->Colour(kSlotLine);
  if (style >= kLinePatterned1 && style <= kLinePatterned4) {
    DrawArcStrokes(state->Raster(), x, y, radius, radius, from, to,
                   {width, colour, state->Colour(kSlotGap), &state->settings.pattern});
  } else {
    RingSector(x, y, radius - width / 2.0, radius + width / 2.0, from, to)
        .Fill(state->Raster(), colour);
  }
}

void tCanvas::FillTriangle(std::span<const tScreenPoint, 3> points, int style, int degrees,
                           tScreenPoint anchor) {
  if (!state) return;
  const tRaster raster = state->Raster();
  const double cosine = std::cos(degrees * kDegree), sine = std::sin(degrees * kDegree);
  double x[3], y[3];
  tFigure triangle;
  for (int i = 0; i < 3; ++i) {
    x[i] = anchor.x + points[i].x * cosine - points[i].y * sine;
    y[i] = anchor.y + points[i].x * sine + points[i].y * cosine;
    triangle.Add(x[i], y[i]);
  }
  const auto outline = [&](int width, tPixel colour) {
    for (int i = 0; i < 3; ++i) {
      const int next = (i + 1) % 3;
      DrawStroke(raster, int(std::lround(x[i])), int(std::lround(y[i])), int(std::lround(x[next])),
                 int(std::lround(y[next])), {width, colour});
    }
  };
  if (style == kTriangleRimmed) outline(3, state->Colour(kSlotBevelOuterLight));
  triangle.Fill(raster, state->Colour(kSlotFill));
  if (style == kTriangleOutlined) outline(1, state->Colour(kSlotLine));
}

void tCanvas::FillRingSector(int x, int y, int innerRadius, int outerRadius, int from, int to) {
  if (!state || outerRadius < innerRadius) return;
  const tRaster raster = state->Raster();
  x = Near(x);
  y = Near(y);
  innerRadius = Near(innerRadius);
  outerRadius = Near(outerRadius);
  const tPixel colour = state->Colour(kSlotFill);
  const tSweep sweep(from, to);
  if (sweep.to == sweep.from) {
    const double sine = std::sin(from * kDegree), cosine = std::cos(from * kDegree);
    DrawStroke(raster, x + int(std::lround(innerRadius * sine)),
               y - int(std::lround(innerRadius * cosine)), x + int(std::lround(outerRadius * sine)),
               y - int(std::lround(outerRadius * cosine)), {1, colour});
    return;
  }
  RingSector(x, y, innerRadius, outerRadius, (sweep.from - 90) * kDegree, (sweep.to - 90) * kDegree)
      .Fill(raster, colour);
}

void tCanvas::FillSector(int x, int y, int innerRadius, int outerRadius, int from, int to,
                         tScreenPoint clipCentre, int clipRadius) {
  if (!state || outerRadius < innerRadius) return;
  const tRaster raster = state->Raster();
  x = Near(x);
  y = Near(y);
  innerRadius = Near(innerRadius);
  outerRadius = Near(outerRadius);
  const tPixel colour = state->Colour(kSlotFill);
  const tPixel gap = state->Colour(kSlotGap);
  const tLinePattern& pattern = state->settings.pattern;
  const tSweep sweep(from, to);
  if (sweep.to == sweep.from) return;
  const tFigure sector =
      RingSector(x, y, innerRadius, outerRadius, sweep.from * kDegree, sweep.to * kDegree);
  sector.ForEachRun(raster.clip, [&](int row, int left, int right, int ink) {
    const double dy = row - clipCentre.y;
    const double room = double(clipRadius) * clipRadius - dy * dy;
    if (room < 0) return;
    const int half = static_cast<int>(std::sqrt(room));
    left = std::max(left, clipCentre.x - half);
    right = std::min(right, clipCentre.x + half);
    for (int column = left; column <= right; ++column) {
      // Stripes: the pattern moves on by a pixel with each row.
      const bool set = pattern.bits >> ((column + row) % pattern.length) & 1;
      const tPixel c = set ? colour : gap;
      if (set || c != kTransparentPixel) raster.Mix(column, row, c, ink);
    }
  });
}
