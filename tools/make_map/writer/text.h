#pragma once

#include <string>
#include <string_view>

/** All texts that are handed to the writer are UTF-8; a byte that is not counts as ISO 8859-1. */
namespace mapmaker {

/** As it stands in a map file: a byte for each character, with marks where the glyph page changes.
 *  A letter that the unit lacks becomes a plain one. */
std::string MarkupText(std::string_view utf8);

/** Keys compare as the unit compares the names when it folds accents. */
std::u16string SortKey(std::string_view utf8);

/** False when the unit would have to show a question mark for one of its characters, or Latin letters
 *  for another script. */
bool CanBeShown(std::string_view utf8);

}  // namespace mapmaker
