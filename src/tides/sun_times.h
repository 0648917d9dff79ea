#pragma once

#include <optional>

#include "core/geo/lat_lon.h"

/** When the upper edge of the sun crosses the horizon, in hours of universal time from the beginning
 *  of the date; below 0 and above 24 where the local day is another one. */
struct tSunTimes {
  std::optional<double> rise = {};
  std::optional<double> set = {};
  bool isUpAllDay = false;
  bool isDownAllDay = false;
};

/** `day` counts from 1 January 2000, day 0, as the calendar at the place has it. */
tSunTimes SunTimes(int day, const tLatLon& place);
