#pragma once

#include <vector>

#include "core/geo/mercator.h"

/** Lines on the map that one can follow. Where two of them cross, or one ends on the other, one can change:
 *  from each to the newest 50 that were there before it, since a boat at anchor crosses all of her lines. */
class tLineNet {
 public:
  /** Between two of the points. */
  struct tLine {
    int from, to;
    /** For each metre of the map. */
    double price;
  };
  /** What lies within `width` of a line lies on it. */
  tLineNet(const std::vector<tMercatorPoint>& points, const std::vector<tLine>& lines,
           double width);

  /** Lets one change between those of the points, too, that lie as near each other as this. */
  void JoinNearby(const std::vector<int>& points, double distance);

  /** The cheapest way to a point from any of the others; empty when none leads there. */
  std::vector<tMercatorPoint> CheapestWay(const std::vector<int>& from, int to) const;

 private:
  struct tStep {
    int to;
    double price;
  };
  struct tPlace {
    tMercatorPoint point;
    std::vector<tStep> steps;
  };
  void Join(int a, int b, double price);

  std::vector<tPlace> places;
};
