#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "host/can_line.h"

/** A frame and its moment as candump logs them: "(1198238400.123000) can0
 *  09F80123#0102030405060708". */
struct tCanLogLine {
  std::int64_t microseconds = 0;
  tCanFrame frame;
};
std::string ToCandump(const tCanLogLine& line);
/** Nothing when the line is no data frame of such a log. */
std::optional<tCanLogLine> FromCandump(std::string_view line);
