#pragma once

#include <optional>

#include "dialogs/nav/common/category_choice.h"
#include "userdata/waypoint.h"

/** Name, position, altitude, depth and symbol of a waypoint. Closing the screen stores them. Moving it
 *  on the map ends the dialogs that led here, unless the choice is for one of them. */
void EditWaypoint(tWindow& parent, int waypoint, const tCategoryChoice& choice);

/** The same for one that is not stored yet; without a draft the user types its position. Its
 *  information follows, with the choice. */
void EditNewWaypoint(tWindow& parent, const std::optional<tWaypoint>& draft,
                     const tCategoryChoice& choice);
