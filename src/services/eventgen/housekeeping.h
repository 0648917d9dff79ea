#pragma once

#include "userdata/settings/trip.h"

/** The unit's own periodic duties: it counts its hours, watches its storage and supply, and keeps
 *  recordings safe. Before the tasks start. */
void StartHousekeeping();

/** Distance and hours of the unit's life so far. Guarded by the system object's mutex; who moves the
 *  boat adds to the distance. Stored at power-off. */
tUnitTotals& UnitTotals();
