#pragma once

#include <string_view>

#include "userdata/store_result.h"

/** Takes away a route with the points that only it had. The navigator lets go of it first. */
void DeleteRoute(int route);
/** The same for all routes, but one, that the unit has given this name in any of its languages. */
void DeleteRoutesNamed(std::string_view english, int except = kNoItem);
