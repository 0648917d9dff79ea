#pragma once

#include "map/search/records.h"

class tWindow;

/** What a search among the streets has found; each takes at least one. */

/** The nearest first. One may be shown on the map, from where EXIT comes back, or gone to. */
void OpenAddressList(tWindow& parent, tAddressesFound found);
/** One may be shown on the map or gone to, and either ends the find. */
void OpenIntersectionList(tWindow& parent, const std::vector<tIntersectionResult>& found);
/** Choosing one ends the find and moves the map there. */
void OpenStreetList(tWindow& parent, const std::vector<tStreetResult>& found);
