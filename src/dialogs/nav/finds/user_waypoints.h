#pragma once

#include <functional>

#include "userdata/waypoint.h"

class tWindow;

/** The first of the user's own waypoints that `isWanted`, in the order of their names; kNoItem for
 *  none. Those that were made for routes do not count. The store is locked meanwhile. */
int FindUserWaypoint(const std::function<bool(int id, const tWaypoint&)>& isWanted);

bool HasUserWaypoints();

/** False, and a box, when there is none to look for. */
bool CheckUserWaypoints(tWindow& owner);
