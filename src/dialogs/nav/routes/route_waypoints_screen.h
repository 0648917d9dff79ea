#pragma once

#include "core/ref.h"

class tWindow;

/** What can be done at one point of a route, or behind its last one. `object` is what the point
 *  stands for on the maps, if anything. */
void OpenRouteWaypoints(tWindow& parent, int route, int index, const tSharedHandle& object);
