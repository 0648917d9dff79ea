#pragma once

#include <string>
#include <string_view>

/** The 128 characters from 0x80 on in a text of 8 bits that says it is in "windows-1251" or the like.
 *  Empty for others: they are UTF-8, or Western. */
std::u32string_view UpperHalfOf(std::string_view codePage);
/** `upperHalf` is that of the text's code page. */
std::string Utf8FromCodePage(std::string_view text, std::u32string_view upperHalf);
