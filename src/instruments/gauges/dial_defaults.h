#pragma once

#include "instruments/gauges/dial_info.h"

/** What suits a type of reading. */
tDialKind DialKindOf(int dataType, bool isSlider);

/** The first settings of a kind. The two texts stay. */
void SetDialDefaults(tDialKind kind, bool isSlider, tDialInfo& info);
