#pragma once

/** The radar's entries of the menus. */
void AddRadarItems();
