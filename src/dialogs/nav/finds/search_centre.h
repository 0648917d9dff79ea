#pragma once

#include "core/geo/lat_lon.h"

/** What "nearest" is measured from. */
struct tSearchCentre {
  /** The cursor of the map while it is up, else the boat. */
  static tSearchCentre Now();
  static tSearchCentre Boat();

  tLatLon position;
  bool isBoat = true;
  /** Of the boat over the ground; radians, true. */
  double course = 0;
};
