#pragma once

#include "userdata/waypoint.h"

/** One of this moment, with the next free number and the symbol that the user chose last. */
tWaypoint NewWaypoint(const tMercatorPoint& position);
