#pragma once

#include "dialogs/nav/common/category_choice.h"

/** Collects fixes while it is open; "Save" makes a new waypoint of their mean. */
void AverageWaypoint(tWindow& parent, const tCategoryChoice& choice);
