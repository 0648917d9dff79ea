#pragma once

#include <optional>

#include "dialogs/nav/common/category_choice.h"
#include "nav/new_waypoint.h"

/** Asks where a new waypoint is to come from. "Create" closes the parent, too. The waypoint ends in
 *  its information, with the request's choice. */
void OpenNewWaypoint(tWindow& parent, const tPickerRequest& request);

/** Stores the boat's position at once, under the next free number, and says so. When it cannot, whoever
 *  presses without looking hears that. The owner may have closed. */
void QuickSaveWaypoint(tWindow& owner);

/** A new one where the boat is, with altitude and depth, or was within the last minute. Without a fix the
 *  user is told so. */
std::optional<tWaypoint> WaypointAtBoat(tWindow& owner);

/** Stores it and tells the maps and the other displays. kNoItem, and a box, when there is no room.
 */
int AddUserWaypoint(tWindow& owner, const tWaypoint& waypoint);
