#pragma once

#include "map/search/records.h"

class tWindow;

/** What a search among the streets has found, the nearest to the boat first; each takes at least one. */

/** The nearest 20. One may be shown on the map, from where EXIT comes back, or gone to. */
void OpenAddressList(tWindow& parent, std::vector<tAddressResult> found);
/** One may be shown on the map or gone to, and either ends the find. */
void OpenIntersectionList(tWindow& parent, std::vector<tIntersectionResult> found);
/** Choosing one ends the find and moves the map there. */
void OpenStreetList(tWindow& parent, std::vector<tStreetResult> found);
