#pragma once

#include <string>
#include <string_view>

/** Letter case in every alphabet that the files of a PC may be named in. For the instrument's own
 *  texts there is collation.h. */

/** The capital of a small letter; anything else stays as it is. */
char32_t CapitalOf(char32_t letter);
std::string InCapitals(std::string_view utf8);
bool IsSameInAnyCase(std::string_view a, std::string_view b);
