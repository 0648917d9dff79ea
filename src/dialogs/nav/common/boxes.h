#pragma once

#include "nav/store_error.h"

class tWindow;

/** Hands on what a request to the map search returned. When no answer will come, the user is told. */
bool CheckAsked(tWindow& owner, bool isAsked);

/** True for kStored. Anything else is told to the user. */
bool CheckStored(tWindow& owner, tStoreResult result, tStoredItem item);
