#pragma once

#include <vector>

#include "graphics/ink_mask.h"
#include "graphics/raster.h"

/** A figure with soft edges, built from straight lines and arcs about pixel centres. Each contour
 *  closes by itself. Holes go round anticlockwise. */
class tFigure {
 public:
  void BeginContour();
  void Add(double x, double y);
  /** Angles in radians, 0 to the right, growing clockwise. */
  void AddArc(double x, double y, double radiusX, double radiusY, double from, double to);
  void AddEllipse(double x, double y, double radiusX, double radiusY, bool hole = false);

  /** Calls run(y, from, to, ink) for what lies inside the clip. */
  template <class F>
  void ForEachRun(const tRect& clip, F run) const {
    tInkMask& mask = Prepare(clip);
    mask.TakeRuns(run);
  }
  void Fill(const tRaster& raster, tPixel colour) const;

 private:
  struct tPoint {
    double x, y;
    bool first;
  };
  tInkMask& Prepare(const tRect& clip) const;
  std::vector<tPoint> points;
  bool fresh = true;
};
