#pragma once

/** Name, look and length of a trail, and the way to a route along it. Closing the screen stores
 *  them. Its subject is a tTrailToShow (map_dialogs.h). */
void AddEditTrailScreen();
