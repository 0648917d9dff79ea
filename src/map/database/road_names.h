#pragma once

#include <cstdint>
#include <span>

#include "core/text/string.h"

/** The texts that the features of a map name by number, the last 32 of them from memory. `map` is an
 *  index of the catalogue, and the caller holds the read lock. Empty for a map or a number that is
 *  none. */
tString GetRoadName(int map, std::int32_t nameNumber);
/** With a blank between them. */
tString JoinRoadNames(int map, std::span<const std::int32_t> nameNumbers, bool translated = false);
void ClearRoadNameCache();

/** Names have line ends for the map; lists, waypoints and comparisons take them with blanks. */
tString InOneLine(tString name);
