#include "map/database/render/ring_clipper.h"

tRingClipper::tRingClipper(tCanvas& canvas, const tViewTransform& view, tPlanePoint start,
                           bool isPatterned)
    : canvas(canvas),
      view(view),
      isPatterned(isPatterned),
      start(start),
      last(start),
      lastSides(SidesOf(start)),
      sharedSides(lastSides),
      touchesScreen(lastSides == 0) {
  canvas.BeginContour(isPatterned);
  canvas.AddPolygonPoint(start.x, start.y);
}

/** Counts how often the ring passes the screen on its left, upwards less downwards. */
void tRingClipper::Follow(tPlanePoint point, int sides) {
  tPlanePoint from = last, to = point;
  touchesScreen = sides == 0 || (!(sides & lastSides) && view.ClipToScreen(from, to));
  const int middle = view.screenSize.y / 2;
  if (touchesScreen || (last.y < middle) == (point.y < middle)) return;
  const double part = double(middle - last.y) / (point.y - last.y);
  if (last.x + part * (point.x - last.x) < view.screenSize.x / 2) {
    clockwiseTurns += point.y < middle ? 1 : -1;
  }
}

void tRingClipper::Close() {
  Add(start);
  canvas.ClosePolygon();
  if (touchesScreen || clockwiseTurns != -1) return;
  const int right = view.screenSize.x, bottom = view.screenSize.y;
  canvas.BeginContour(isPatterned);
  for (const tPlanePoint corner : {tPlanePoint{0, 0}, {right, 0}, {right, bottom}, {0, bottom}}) {
    canvas.AddPolygonPoint(corner.x, corner.y);
  }
  canvas.ClosePolygon();
}
