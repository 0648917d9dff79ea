#pragma once

#include "core/text/string.h"
#include "userdata/store_result.h"

enum class tStoredItem { Waypoint, Route, Trail };

/** Why the store did not take a new or changed item, for the user. */
tString StoreErrorText(tStoreResult result, tStoredItem item);
