#pragma once

#include "dialogs/nav/common/find_request.h"

/** The user picks a name out of a long list, letter by letter. */
void OpenFindByName(tWindow& parent, const tFindRequest& request);
