#pragma once

/** The stored trails by name. */
void AddTrailsScreen();
