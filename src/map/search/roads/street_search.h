#pragma once

#include "map/search/records.h"
#include "map/search/search_slot.h"

/** The searches along streets; screens ask them through tSearchBridge. One that is aborted ends with
 *  what it has. */

std::vector<tStreetResult> FindStreetLocalities(const tMapSearchKey& street,
                                                const tSearchArea& area, const tAbortFlag& abort);

/** Streets cross where their lines meet, also on a bridge; not where they run in line. */
std::vector<tIntersectionResult> SearchIntersections(const tString& first, const tString& second,
                                                     const tSearchArea& area,
                                                     const tAbortFlag& abort);

/** Where no street has the number: the nearest that each city has, at most 2000 away. */
std::vector<tAddressResult> SearchHouseAddresses(const tAddressQuery& query,
                                                 const tAbortFlag& abort);
