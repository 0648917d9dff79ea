#pragma once

#include "core/geo/view_transform.h"
#include "pages/map/boat.h"

/** Carries the trail that is being recorded on to the boat, in a finished picture. */
class tTrailTail {
 public:
  /** With a new picture: from the last point that it has. */
  void Restart();
  void Follow(const tBoat& boat, const tSharedHandle& picture, const tViewTransform& view);

 private:
  std::optional<tMercatorPoint> end;
};
