#pragma once

/** Every option back to what it was when the unit was new. Waypoints, routes, trails and what
 * counts the unit's life stay. The unit then starts again with the choice of the language. */
void ResetAllSettings();
