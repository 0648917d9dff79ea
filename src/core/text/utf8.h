#pragma once

#include <string>
#include <string_view>

/** Takes the first character off a UTF-8 text that is not empty. Each byte of a damaged sequence
 *  counts as a character of ISO 8859-1, so that nothing is lost. */
char32_t TakeCodePoint(std::string_view& utf8);
void AppendCodePoint(std::string& utf8, char32_t codePoint);

/** Some editors write it in front of a file. */
inline constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
