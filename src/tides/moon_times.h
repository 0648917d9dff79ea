#pragma once

#include <cstdint>

#include "core/geo/lat_lon.h"
#include "tides/horizon.h"

/** When the moon crosses the horizon, and what it looks like at noon. From one day to the next it is 50
 *  minutes later, so some days are without a rise, or without a set. */
struct tMoonTimes : tRiseAndSet {
  double illuminated = 0;  // of its disc, 0 to 1
  bool isWaxing = false;
};

/** `day` counts from 1 January 2000, day 0, in the zone that is so many seconds ahead of universal
 *  time at its beginning. It has `hours`. */
tMoonTimes MoonTimes(int day, std::int32_t zoneOffset, const tLatLon& place, int hours = 24);
