#pragma once

#include <cstdint>
#include <optional>

#include "core/date_time.h"
#include "core/text/string.h"

/** Hours and minutes by the user's clock; dashes for what does not happen on that day. */
tString HourText(const std::optional<tDateTime>& time);

/** Seconds from UTC to the unit's local time as it is now. Every day is shown in that. */
std::int32_t LocalOffset();

/** The picture of the moon of which so much (0 to 1) is lit. */
int MoonIcon(double illuminated, bool isWaxing);
