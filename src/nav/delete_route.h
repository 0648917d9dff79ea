#pragma once

#include "core/text/string.h"
#include "userdata/store_result.h"

/** Takes away a route with the points that only it had. The navigator lets go of it first. */
void DeleteRoute(int route);
/** The same for all routes of a name, but one. */
void DeleteRoutes(const tString& name, int except = kNoItem);
