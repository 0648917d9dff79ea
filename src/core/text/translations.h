#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "core/text/string.h"

/** A row of a language file. */
struct tTranslation {
  tString key;
  tString text;
  int form = 1;  // grammatical: neutral, masculine, feminine 0 to 2, and again to 5 and to 8
};

/** Sorted by key, equal ones by form. */
using tTranslations = std::vector<tTranslation>;

/** The first row for a text, blanks, case and accents aside; null when there is none. */
const tTranslation* FindTranslation(const tTranslations& rows, const tString& key);

/** Reads "text,ignored,translation,form" or, for names, "name,translation,form", in UTF-8 or in the
 *  markup that the unit itself writes. Of two rows for one text the first holds, unless it only repeats
 *  the text; `onConflict` hears of both. */
tTranslations ReadTranslations(
    std::string_view csv, bool names,
    const std::function<void(const tTranslation& held, const tTranslation& other)>& onConflict);
