#pragma once

#include "core/geo/mercator.h"

/** How straight a boat has sailed from a place. Remembers none of the places after it, only between
 *  which two directions a line may run that passes them all within 20 feet. */
class tStraightRun {
 public:
  tStraightRun() = default;
  explicit tStraightRun(const tLatLon& start);

  void Add(const tMercatorPoint& place);
  /** Whether the straight line from the start to there passes all places that were added. */
  bool IsStraightTo(const tMercatorPoint& end) const;
  /** The course of that line, in radians from true north. */
  double CourseTo(const tMercatorPoint& end) const { return WayTo(end).direction; }

 private:
  struct tWay {
    double distance, direction;
  };
  tWay WayTo(const tMercatorPoint& place) const;

  tMercatorPoint start;
  double width = 0;  // as the distances in map metres
  double furthest = 0;
  double axis = 0;  // the direction from which the other two are counted
  double left = -kAnyWay, right = kAnyWay;

  static constexpr double kAnyWay = 4;  // radians, and more than half round
};
