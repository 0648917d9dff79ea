#pragma once

/** Both are about the map window that the user works with, or about both windows when he has linked
 *  them. */
void AddMapDataScreen();
void AddMapOrientationScreen();
