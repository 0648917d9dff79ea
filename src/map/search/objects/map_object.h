#pragma once

#include "core/geo/mercator.h"
#include "core/ref.h"
#include "core/text/string.h"

/** The object of the maps that a waypoint or a destination stands for; empty when no map has it. The
 *  last 120 come from memory. On the caller's task. */
tSharedHandle FindMapObjectAt(const tMercatorPoint& position, const tString& name);

/** The maps are about to change. */
void ForgetMapObjects();
