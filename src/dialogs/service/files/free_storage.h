#pragma once

/** "Check Free Storage": how full the unit's memory for waypoints, routes and trails is. */
void AddFreeStorage();
