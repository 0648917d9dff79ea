#pragma once

#include "core/text/string.h"
#include "userdata/waypoint.h"

/** "Day 1 2" for a "Day 1" whose name is taken. Of a long name only as much stays as lists can show
 *  together with the number. */
tString Numbered(tString name, int number);
/** The name without such numbers, however many it has got on the way from unit to unit, and no longer than
 *  they leave it: what two names have in common that once were one. */
tString WithoutNumber(tString name);

/** The point was made for a route and is called "(3)" by its place there, which changes with the route. */
bool IsNumbered(const tWaypoint& point);
