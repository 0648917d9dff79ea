#pragma once

#include "map/search/records.h"
#include "map/search/search_slot.h"

/** The objects of a category that are nearest to a position. What it has is reported after a quarter
 *  of a second, and then every half. Nothing when it was aborted. */
std::optional<tPlacesFound> SearchAll(const tPlacesQuery& query,
                                      const tSearchSlot<tPlacesFound>::tRequest& request);
