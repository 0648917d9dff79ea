#pragma once

#include "dialogs/nav/common/category_choice.h"

/** A new waypoint at a distance and a bearing from the cursor, the boat or any other place. */
void ProjectWaypoint(tWindow& parent, const tCategoryChoice& choice);
