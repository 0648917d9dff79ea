#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "graphics/picture_fill.h"

void tCanvas::BeginPolygon() {
  if (!state) return;
  const tSize size = GetSize();
  state->polygon.Begin({0, 0, size.width - 1, size.height - 1});
  state->contourStart.reset();
}

void tCanvas::BeginContour(int fillMode) {
  if (!state) return;
  ClosePolygon();
  state->polygonPatterned = fillMode == 1;
}

void tCanvas::AddPolygonPoint(int x, int y) {
  if (!state) return;
  // A point on the last column or row stands for the surface's edge, which lies beyond it.
  const tSize size = GetSize();
  if (x == size.width - 1) ++x;
  if (y == size.height - 1) ++y;
  if (!state->contourStart) {
    state->contourStart = {x, y};
  } else {
    state->polygon.AddEdge(state->contourEnd.first, state->contourEnd.second, x, y);
  }
  state->contourEnd = {x, y};
}

void tCanvas::ClosePolygon() {
  if (!state || !state->contourStart) return;
  const auto [x, y] = *state->contourStart;
  state->polygon.AddEdge(state->contourEnd.first, state->contourEnd.second, x, y);
  state->contourStart.reset();
}

void tCanvas::FillPolygon() {
  if (!state) return;
  ClosePolygon();
  const tRaster raster = state->Raster();
  if (!state->polygonPatterned) {
    const tPixel colour = state->Colour(kSlotFill);
    state->polygon.TakeSpans([&](int y, int from, int to) { raster.Row(y, from, to, colour); });
    return;
  }
  const tPixmap pattern = tGraphics::IconPixmap(state->iconSet, state->patternIcon);
  state->polygon.TakeSpans([&](int y, int from, int to) {
    if (pattern) FillWithPicture(raster, {from, y, to, y}, pattern);
  });
}
