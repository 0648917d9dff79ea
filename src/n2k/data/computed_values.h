#pragma once

#include <span>

#include "services/sensors/data_value.h"

/** What the unit works out itself: the way to the destination, trip, clock and fuel. */
std::span<const tDataIdent> ComputedDataItems();
bool IsComputed(const tDataIdent& item);

/** Not valid for anything else, and while the unit lacks what it needs for it. */
tDataValue GetInternalDataValue(const tDataIdent& item);
