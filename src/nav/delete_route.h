#pragma once

#include <string_view>
#include <vector>

#include "userdata/store_result.h"

/** Takes away a route with the points that only it had. The navigator lets go of it first. */
void DeleteRoute(int route);

/** Those that the unit has given this name in any of its languages. */
std::vector<int> RoutesNamed(std::string_view english);
void DeleteRoutesNamed(std::string_view english, int except = kNoItem);
