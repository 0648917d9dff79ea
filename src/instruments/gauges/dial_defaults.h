#pragma once

#include "core/unit_settings.h"
#include "instruments/gauges/dial_info.h"
#include "userdata/data_ident.h"

/** What suits a type of reading. */
tDialKind DialKindOf(int dataType, bool isSlider);

/** The first settings of a reading's gauge, with a scale for these units. A slider has the scale of the
 *  dial. The two texts stay. */
void SetDialDefaults(const tDataIdent& reading, bool isSlider, const tUnitSettings& units,
                     tDialInfo& info);
