#pragma once

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"

/** Adds one ring, of any size, to the canvas's polygon. Of a stretch that stays beyond one edge of the
 *  screen, only the ends are handed on.
 *
 *  A ring that lies all round the screen without touching it fills it only when it runs clockwise: the
 *  maps rely on that. */
class tRingClipper {
 public:
  tRingClipper(tCanvas& canvas, const tViewTransform& view, tPlanePoint start, bool isPatterned);

  void Add(tPlanePoint point) {
    const int sides = SidesOf(point);
    if (!touchesScreen) Follow(point, sides);
    if (!(sides & sharedSides)) {
      if (isLastHeld) canvas.AddPolygonPoint(last.x, last.y);
      sharedSides = lastSides;
    }
    sharedSides &= sides;
    isLastHeld = sharedSides != 0;
    if (!isLastHeld) canvas.AddPolygonPoint(point.x, point.y), sharedSides = sides;
    last = point;
    lastSides = sides;
  }
  void Close();

 private:
  /** A bit for each edge that it lies beyond. */
  int SidesOf(tPlanePoint p) const {
    return (p.x < 0) | (p.x >= view.screenSize.x) << 1 | (p.y < 0) << 2 |
           (p.y >= view.screenSize.y) << 3;
  }
  void Follow(tPlanePoint point, int sides);

  tCanvas& canvas;
  const tViewTransform& view;
  const bool isPatterned;
  const tPlanePoint start;
  tPlanePoint last;
  int lastSides;
  int sharedSides;  // by all points since the one that was handed on last
  bool isLastHeld = false;
  bool touchesScreen;
  int clockwiseTurns = 0;
};
