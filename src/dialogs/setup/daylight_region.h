#pragma once

#include "core/geo/lat_lon.h"
#include "userdata/settings/time_zone.h"

/** What a unit goes by whose user has not chosen yet: the daylight saving of the country that it is
 *  in, roughly, as it is in that year. */
tTimeZoneSettings DaylightSavingAt(const tLatLon& position, int year);
