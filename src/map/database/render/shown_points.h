#pragma once

#include "map/database/render/marked_objects.h"
#include "map/database/render/view_maps.h"

/** One vertex of a point feature, as a view shows it. */
struct tShownPoint {
  const tAT5PointFeature& feature;
  std::int32_t filePosition;
  int vertex;
  tMercatorPoint position;
  /** Without the offset of its symbol. */
  tScreenPoint pixel;
};

/** Calls take(tShownPoint) for the points of a run that are important enough for the style, lie near
 *  the view, and are not shown as objects of the route. What is drawn is what the cursor finds. */
void ForEachShownPoint(const tViewRun& run, const tAT5PointStyleAttributes& style,
                       const tViewTransform& view, const tMarkedObjects& routeObjects, auto take) {
  tAT5PointFeature point = *run.definition->Template<tAT5PointFeature>();
  const tAT5VertexBlock& vertices = point.vertices;
  run.ForEach(point, [&](std::int32_t filePosition) {
    tMercatorPoint position;
    for (int i = 0; i < vertices.Count(); ++i) {
      KernelSafePoint();
      position = vertices.Advance(position, i);
      if (!vertices.priorities.empty() && vertices.priorities[i] < style.minimumPriority) continue;
      const std::optional<tScreenPoint> pixel = view.WorldToScreenIfNear(position);
      if (!pixel || routeObjects.Has(position, point, run.library.index)) continue;
      take(tShownPoint{point, filePosition, i, position, *pixel});
    }
    return true;
  });
}

/** The point's own, or else its style's. */
inline int IconOf(const tAT5Library& library, int feature, const tAT5PointFeature& point,
                  const tAT5PointStyleAttributes& style) {
  return library.MapSymbolIndex(point.symbol == point.kNoSymbol ? style.symbol : point.symbol,
                                feature);
}
