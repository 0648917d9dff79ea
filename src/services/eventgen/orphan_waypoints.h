#pragma once

#include "core/news.h"

/** Deletes waypoints that were made for a route or a map object and that no route has any more. */
void DeleteOrphanWaypoints();

/** Tells its id before one goes: the navigator may be on its way there. */
tNews<int>& OrphanGoes();
