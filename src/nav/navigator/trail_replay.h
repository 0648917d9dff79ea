#pragma once

#include "core/geo/lat_lon.h"
#include "userdata/store_result.h"

/** Sails a trail once more, a point every second, over and over until somebody else moves the boat.
 */
class tTrailReplay {
 public:
  /** The boat has been given to it (GPS().LetMove). */
  void Begin(int which);
  void OnSecond();

 private:
  void End();

  int trail = kNoItem;
  int next = 0;
  tLatLon last;
};
