#pragma once

#include "core/text/language.h"
#include "map/search/records.h"

/** How the find screens write what the maps name. */

/** "N Main St W", with the compass letters of the language. */
tString StreetText(const tMapSearchKey& street, tLanguage language = gLanguage);

/** "Newport, RI"; other states than those of two letters are left out. */
tString CityText(const tLocality& locality);

/** A group or a layer of the maps, which name it in English. */
tString CategoryText(const tString& name);

/** The name of an object with what tells it from its namesakes: "Newport, RI", "Visby, Sweden",
 *  "Clam Shack (Dunmere)". */
tString ObjectText(const tString& name, const tSharedHandle& object);

/** Nothing for an empty item, and no separator before the first. */
void AppendItem(tString& text, const char* separator, const tString& item);

/** "Bristol County", for a place in the United States that lies in no city; else the city. */
tString CityOrCounty(const tLocality& locality);

inline bool HasStateCode(const tLocality& locality) { return locality.state.Length() == 2; }
