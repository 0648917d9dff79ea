#pragma once

#include <vector>

#include "userdata/map_layer.h"

/** The groups and layers of the maps that are in the unit, as far as the user is to see them. */

enum class tCategoryUse { Finding, Drawing };

std::vector<tMapLayer> ListedGroups(tCategoryUse use);
std::vector<tMapLayer> ListedLayers(const tString& group, tCategoryUse use);
