#pragma once

#include <vector>

#include "core/geo/view_transform.h"

class tCanvas;
struct tAT5PointFeature;
struct tMapDrawJob;

/** The objects on the way to the destination that a view shows: none from too far above. */
class tMarkedObjects {
 public:
  explicit tMarkedObjects(const tViewTransform& view);

  /** The point of a map at this place is one of them. */
  bool Has(const tMercatorPoint& position, const tAT5PointFeature& point, int map) const;
  auto begin() const { return objects.begin(); }
  auto end() const { return objects.end(); }

 private:
  std::vector<tSharedHandle> objects;
};

/** A point, an exit, a station, or a symbol of a chart, whatever the view shows otherwise. */
void DrawMarkedObject(tCanvas& canvas, const tViewTransform& view, tScreenPoint offset,
                      const tSharedHandle& object, bool outlined);

void DrawRouteObjects(tMapDrawJob& job);
/** The user's own points of interest, from close by. */
void DrawOverlayIcons(tMapDrawJob& job);
