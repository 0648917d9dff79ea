#pragma once

#include "dialogs/nav/finds/find_by_nearest_screen.h"

/** Asks whether to find by name or by nearness, in a category or, without one, among the user's
 *  waypoints. Either answer closes the parent, too. */
void OpenFindBy(tWindow& parent, const std::optional<tSearchGroup>& group,
                const tCategoryChoice& choice);
