#pragma once

#include <cstdint>

#include "core/geo/lat_lon.h"
#include "tides/horizon.h"

/** When the upper edge of the sun crosses the horizon. */
struct tSunTimes : tRiseAndSet {
  bool isUpAllDay = false;
  bool isDownAllDay = false;
};

/** `day` counts from 1 January 2000, day 0, in the zone that is so many seconds ahead of universal
 *  time at its beginning. It has `hours`. */
tSunTimes SunTimes(int day, std::int32_t zoneOffset, const tLatLon& place, int hours = 24);
