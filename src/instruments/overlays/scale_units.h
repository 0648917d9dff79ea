#pragma once

#include <optional>

#include "core/unit_settings.h"
#include "instruments/overlays/overlay.h"

/** Scale and zones of a gauge are whole numbers in the units in which its reading is shown, so they
 *  have to be told of a change of units. */

/** The new scale is round; the zones warn no later than before, and stay put when units are changed to
 *  and fro. */
void ConvertScale(tOverlay& box, const tUnitSettings& from, const tUnitSettings& to);

/** What a file calls the unit: English everywhere. */
tString ScaleUnitName(const tOverlay& box, const tUnitSettings& units);
/** Units that give a gauge from a file its `unitstext`; nothing when none do. */
std::optional<tUnitSettings> UnitsOfScale(const tOverlay& box);
