#include "map/chart_engine/surface/area_mask.h"

#include <algorithm>

namespace chart {

tAreaMask::tAreaMask(tSurface& surface) : surface(surface) {
  mask.Begin({0, 0, surface.Size().x - 1, surface.Size().y - 1});
}

void tAreaMask::Add(std::span<const tPoint> points) {
  const int height = surface.Size().y;
  for (size_t i = 1; i < points.size(); ++i) {
    const tPoint a = points[i - 1], b = points[i];
    if (a.y != b.y && std::max(a.y, b.y) > 0 && std::min(a.y, b.y) < height)
      mask.AddEdge(a.x, a.y, b.x, b.y);
  }
}

void tAreaMask::Paint(std::span<const tFill> fills) {
  mask.TakeSpans([&](int y, int first, int last) {
    for (const tFill& fill : fills) surface.FillSpan(y, first, last + 1, fill.ink, fill.texture);
  });
}

void FillPolygon(tSurface& surface, std::span<const tPoint> corners, tInk ink) {
  if (corners.empty()) return;
  tAreaMask mask(surface);
  const tPoint closing[] = {corners.back(), corners.front()};
  const tFill fill{ink};
  mask.Add(corners);
  mask.Add(closing);
  mask.Paint({&fill, 1});
}

}  // namespace chart
