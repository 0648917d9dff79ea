#pragma once

#include <span>

#include "core/geo/mercator.h"
#include "userdata/store_result.h"

/** The way back along the trail that is being recorded: a route called "(Home)" with points of its
 *  own. */
class tHomeRoute {
 public:
  /** Takes away those there are. */
  static void DeleteOld();

  /** How far it got. */
  struct tStored {
    int route = kNoItem;  // none when there was nothing to store, or no room for a route
    tStoreResult routeResult = kStored;
    tStoreResult pointResult = kStored;  // of the point that ended it
  };
  /** Stores the points, given in the order in which the boat was there, from the last to the first.
   *  Ends at the first that finds no room. */
  static tStored Store(std::span<const tMercatorPoint> points, std::int32_t time);
};
