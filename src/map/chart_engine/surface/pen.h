#pragma once

#include "map/chart_engine/surface/surface.h"

namespace chart {

enum class tDash : uint8_t { Solid, Broken, Dotted, Short, Long, Wavy };

struct tStroke {
  tInk ink;
  tDash dash = tDash::Solid;
  /** Width n is 2n - 1 pixels. Only solid lines can be wide. */
  int width = 1;
};

/** Draws lines. Its dashes run on from one to the next. */
class tPen {
 public:
  tPen(tSurface& surface, const tStroke& stroke) : surface(surface), stroke(stroke) {}

  /** Without its last pixel, which is the first of the next; but never without any. Lines that
   *  share their ends leave no gap for a flood, not even at the edge of the surface. */
  void Line(tPoint from, tPoint to);
  /** With the last pixel. */
  void Polyline(std::span<const tPoint> points);
  /** The same, but each thin solid piece has the same pixels from either end, so that a line that
   *  two features share stays thin. */
  void TwoWayPolyline(std::span<const tPoint> points);
  /** Against the clock, in radians from the right. */
  void Arc(tPoint centre, int radius, double from, double to);

 private:
  void Dot(tPoint p);
  void Steps(tPoint from, tPoint to);
  void Wave(tPoint from, tPoint to);
  /** To the surface and as much more as the stroke is wide. False when nothing is left. */
  bool Clip(tPoint& from, tPoint& to) const;

  tSurface& surface;
  const tStroke stroke;
  unsigned phase = 0;
};

}  // namespace chart
