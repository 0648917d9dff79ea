#pragma once

/** One place, and what the user can do with it: go there, see it on the map, edit or delete it.
 *  OpenWaypointInfo (common/waypoint_info.h) opens it. */
void AddWaypointInfoScreen();
