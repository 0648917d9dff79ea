#pragma once

#include <functional>

/** Deletes waypoints that were made for a route or a map object and that no route has any more. */
void DeleteOrphanWaypoints();

/** Told before one goes. The navigator enters itself before the tasks start: it may be on its way
 *  there. */
extern std::function<void(int waypoint)> gBeforeOrphanGoes;
