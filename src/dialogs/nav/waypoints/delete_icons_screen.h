#pragma once

/** Deletes the user's icons: all, those of one symbol, or one by one on the map. */
void AddDeleteIconsScreen();
