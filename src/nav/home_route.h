#pragma once

#include <span>

#include "core/geo/mercator.h"
#include "nav/route_points.h"

/** The way back along the trail that is being recorded: a route called "(Home)" with points of its
 *  own. */
class tHomeRoute {
 public:
  /** Takes away those there are. */
  static void DeleteOld();

  /** Stores the points, given in the order in which the boat was there, from the last to the first.
   *  Ends at the first that finds no room. */
  static tStoredRoute Store(std::span<const tMercatorPoint> points, std::int32_t time);
};
