#pragma once

#include "core/daylight_saving.h"
#include "core/text/string.h"

/** When summer time begins or ends: "The second Sunday in March at 2 AM". */
tString DaylightChangeText(const tDstRule& rule, tDstChange tDstRule::*which);

/** "second", for any kind but the date itself. */
tString DaylightWeekName(int kind);
/** "Sunday" for 0. */
tString WeekdayName(int weekday);
