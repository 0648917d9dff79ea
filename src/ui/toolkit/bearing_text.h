#pragma once

#include "core/text/string.h"

/** A direction in whole degrees: "235°", north "0°". Three digits as navigators write them: "007°",
 *  north "360°". What stands behind it ("mag") follows after a blank. */
tString FormatBearing(double radians, bool threeDigits = false, const tString& suffix = {});
