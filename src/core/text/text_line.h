#pragma once

#include <string>
#include <string_view>

#include "core/text/string.h"

/** Takes the first line off a text and the run of line ends after it; empty lines in between are
 *  never seen. */
std::string_view ReadTextLine(std::string_view& text);

/** Takes the first field off a line of comma-separated values, its comma too. A quoted field may
 *  hold commas; a doubled quote stands for one. */
std::string ReadCsvField(std::string_view& line);

/** What a field of a file from a PC says: in UTF-8, or as a markup text where it is none. */
tString FieldText(std::string_view bytes);
