#pragma once

#include "core/daylight_saving.h"
#include "core/geo/lat_lon.h"

/** What a unit goes by whose user has not chosen yet: the daylight saving of the country that it is
 *  in, roughly, as it is in that year. */
tTimeZoneSettings DaylightSavingAt(const tLatLon& position, int year);
