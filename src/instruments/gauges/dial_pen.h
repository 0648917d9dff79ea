#pragma once

#include <span>

#include "graphics/figure.h"

class tCanvas;

/** Draws round things about a pivot, with soft edges and between the pixels: ticks lie evenly and
 *  needles keep their shape as they turn. Angles are degrees clockwise from the top, colours are
 *  logical ones. */
class tDialPen {
 public:
  /** A point of something that points outwards: so far out, and so far to its right. */
  struct tSpot {
    double out, aside;
  };

  tDialPen(tCanvas& canvas, double x, double y);

  /** An inner radius of 0 gives a disc. */
  void Ring(double inner, double outer, int colour) const;
  void Sector(double inner, double outer, double from, double to, int colour) const;
  void Spoke(double degrees, double inner, double outer, double width, int colour) const;
  void Shape(double degrees, std::span<const tSpot> corners, int colour) const;
  /** A line along the edges of a shape whose corners go round clockwise. */
  void Outline(double degrees, std::span<const tSpot> corners, double width, int colour) const;

  tScreenPoint PixelAt(double degrees, double radius) const;

 private:
  void AddContour(tFigure& figure, double degrees, std::span<const tSpot> corners) const;
  void Fill(const tFigure& figure, int colour) const;

  tRaster raster;
  double x, y;
};
