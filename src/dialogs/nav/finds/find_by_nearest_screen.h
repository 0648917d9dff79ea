#pragma once

#include <optional>

#include "dialogs/nav/common/category_choice.h"
#include "map/search/records.h"

struct tNearestRequest {
  /** Objects of the maps; without one, the user's waypoints. */
  std::optional<tSearchGroup> group = {};
  /** Only the objects of this very name. Without one the user may narrow the list himself. */
  tString name = {};
  tCategoryChoice choice = {};
};

/** What lies around the cursor of the map, or around the boat, with distance and bearing. */
void OpenFindByNearest(tWindow& parent, const tNearestRequest& request);
