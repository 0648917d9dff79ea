#pragma once

#include "core/geo/lat_lon.h"
#include "userdata/store_result.h"

/** Sails a trail once more with the simulator, a point every second, over and over until the
 *  simulator is switched off. */
class tTrailReplay {
 public:
  /** kNoItem ends it. */
  void Begin(int which);
  void OnSecond();

 private:
  int trail = kNoItem;
  int next = 0;
  tLatLon last;
};
