#pragma once

#include "userdata/store_result.h"
#include "userdata/waypoint.h"

/** Stores a waypoint anew. Who is on his way there is led on, and "Recent Finds" goes with it. For any
 *  task; hold no lock. */
tStoreResult ChangeWaypoint(int id, const tWaypoint& changed);
