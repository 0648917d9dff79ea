#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace chart {

/** Halves are rounded away from zero. `pad` fills up to `width`, before the sign. */
std::string FormatNumber(double value, int decimals, int width = 0, char pad = ' ');

/** A sign and digits; 0 when anything else is in the text. */
int32_t ParseStrictInt(std::string_view text);

/** Only A to Z have a case here. */
bool StartsNoCase(std::string_view text, std::string_view start);
bool EqualsNoCase(std::string_view a, std::string_view b);

}  // namespace chart
