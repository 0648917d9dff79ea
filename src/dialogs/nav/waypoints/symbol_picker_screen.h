#pragma once

/** The symbols of waypoints and icons in a grid. Its subject is a tSymbolChoice (map_dialogs.h). */
void AddSymbolPickerScreen();
