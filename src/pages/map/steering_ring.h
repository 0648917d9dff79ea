#pragma once

#include "graphics/canvas.h"
#include "pages/map/steering_data.h"

/** The compass ring of the steering page, and the highway that is seen through it. */
struct tSteeringRing {
  tSteeringRing() = default;
  explicit tSteeringRing(const tRect& window);

  tScreenPoint centre;
  int radius = 1;    // inside
  int captionY = 0;  // foot of the line under it

  /** The square that the inside fills. */
  tRect Inside() const { return tRect::At(centre, {1, 1}).Shrunk(1 - radius); }

  /** Water, and the highway lighter on it. The trail comes between the two. */
  void DrawGround(tCanvas& canvas, const tSteeringData& data, bool hasTrack) const;
  /** Without the middle line and the edges, when the way to the destination is no track to keep. */
  void DrawHighway(tCanvas& canvas, const tSteeringData& data, bool hasTrack) const;
  /** Over the corners of what was drawn inside. */
  void Draw(tCanvas& canvas, const tSteeringData& data) const;

 private:
  /** How far to the right of the boat an edge of the highway lies: -1 the left one, 1 the right. */
  double EdgeAt(const tSteeringData::tLeg& leg, int side) const;
};
