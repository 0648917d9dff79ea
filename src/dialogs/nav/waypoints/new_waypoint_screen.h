#pragma once

/** Where a new waypoint is to come from; OpenNewWaypoint (common/new_waypoint.h) opens it. */
void AddNewWaypointScreen();
