#pragma once

#include <cstdint>
#include <optional>

#include "core/geo/lat_lon.h"

/** When the moon crosses the horizon, in hours of universal time from the beginning of the date, and
 *  what it looks like at noon. On some days it does not rise, or does not set. */
struct tMoonTimes {
  std::optional<double> rise = {};
  std::optional<double> set = {};
  double illuminated = 0;  // of its disc, 0 to 1
  bool isWaxing = false;
};

/** `day` counts from 1 January 2000, day 0, in the zone that is so many seconds ahead of universal
 *  time. */
tMoonTimes MoonTimes(int day, std::int32_t zoneOffset, const tLatLon& place);
