#pragma once

#include "core/geo/lat_lon.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/store_result.h"

/** A route that is made on the way: from where the unit is going to anyhow, and a waypoint before or
 *  behind that. */
struct tTemporaryRoute {
  tStoreResult result = kStored;  // unless kStored, the user's data are as they were
  int route = kNoItem;
};

/** Takes the place of the one before. `isLast` puts the waypoint behind the destination, which is
 *  left out while the unit is going nowhere. `time` is the moment, in seconds since 2000. */
tTemporaryRoute MakeTemporaryRoute(const tNavDestination& destination, int waypoint, bool isLast,
                                   std::int32_t time);
