#pragma once

/** The screens of the user's own waypoints, icons, routes and trails, and of their transfer. */
void AddOwnDataScreens();
