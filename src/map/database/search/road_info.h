#pragma once

#include "map/database/at5/library.h"

/** "Newport, RI" or "Visby, Sweden", behind a line break when the text is not empty. */
void AppendAddressLines(tString& text, const tAT5Locality& locality);

/** What the user reads for a road that he points at: its name, and from close by the house number at
 *  that point of the segment that ends at `vertex`, and the town. Under the read lock. */
tString NameRoadAt(const tAT5Library& library, tAT5Reader& in, const tAT5RoadFeature& road,
                   int vertex, const tMercatorPoint& point, bool isClose);
