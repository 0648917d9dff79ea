#pragma once

#include <string_view>

/** Legacy charts have no symbols for buoys, beacons and lights, only texts such as "R 4" or "FL G".
 *  This is the icon of kMapIconSet that one of them stands for. */
int IconOfAidLabel(std::string_view text, bool isOnLand);

/** The same icon for the dark: green and red lose so much light there that they have brighter ones. */
int NightIconOf(int icon);
