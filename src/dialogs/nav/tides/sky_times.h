#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/text/string.h"

/** Hours and minutes by the user's clock; dashes for what does not happen on that day. */
tString HourText(const std::optional<tDateTime>& time);

/** The picture of the moon of which so much (0 to 1) is lit. */
int MoonIcon(double illuminated, bool isWaxing);
