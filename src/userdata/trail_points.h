#pragma once

#include <vector>

#include "core/geo/mercator.h"

/** A stretch of a trail: where the boat was, and which points a line joins. */
struct tTrailPoints {
  std::vector<tMercatorPoint> points;
  std::vector<bool> connected;

  int Count() const { return static_cast<int>(points.size()); }
  /** Whether a line joins point i to the one before it. For the first point of a stretch that is
   *  the last point of the stretch before. */
  bool IsConnected(int i) const { return connected[i]; }

  void Append(const tMercatorPoint& point, bool isConnected) {
    points.push_back(point);
    connected.push_back(isConnected);
  }

  bool operator==(const tTrailPoints&) const = default;
};

/** Whether all points of a trail lie in the other one, in a row. With `mayLackFirst` that one may have
 *  lost the first of them. */
bool LiesIn(const tTrailPoints& trail, const tTrailPoints& other, bool mayLackFirst);
