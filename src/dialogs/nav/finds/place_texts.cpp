#include "dialogs/nav/finds/place_texts.h"

#include "core/text/translate.h"
#include "core/text/translator.h"
#include "map/database/info_record.h"
#include "map/database/road_names.h"

namespace {

/** The prefixes behind it are kinds of highways. */
constexpr int kLastDirection = 8;

tString InCompassLetters(tString words, tLanguage language) {
  const tString english = "NSEW";  // in the order of tDirection
  for (int i = 0; i < words.Length(); ++i) {
    const int direction = english.Find(words[i]);
    if (direction >= 0) words[i] = DirectionLetter(static_cast<tDirection>(direction), language);
  }
  return words;
}

}  // namespace

tString StreetText(const tMapSearchKey& street, tLanguage language) {
  const tString prefix = tMapSearchKey{.prefix = street.prefix}.Text();
  return (street.prefix <= kLastDirection ? InCompassLetters(prefix, language) : prefix) +
         tMapSearchKey{street.name, street.qualifier}.Text() +
         InCompassLetters(tMapSearchKey{.code2 = street.code2}.Text(), language);
}

tString CityText(const tLocality& locality) {
  tString text = locality.city;
  if (HasStateCode(locality)) AppendItem(text, ", ", locality.state);
  return text;
}

tString CategoryText(const tString& name) {
  const tString ofSkin = Translator().TranslateName(name);
  return ofSkin != name ? ofSkin : Tr(name.ToUtf8());
}

tString ObjectText(const tString& name, const tSharedHandle& object) {
  constexpr int kLongName = 20;
  tString text = InOneLine(name);
  const auto info = GetObjectInfo(object);
  if (!info) return text;
  const tLocality& place = info->place;
  if (info->IsCity()) {
    AppendItem(text, ", ",
               HasStateCode(place) ? place.state : Translator().TranslateName(place.country));
  } else if (!place.city.IsEmpty() && name.Length() < kLongName) {
    text += tString(" (") + Translator().TranslateName(place.city) + ")";
  }
  return text;
}

void AppendItem(tString& text, const char* separator, const tString& item) {
  if (!text.IsEmpty() && !item.IsEmpty()) text += separator;
  text += item;
}

tString CityOrCounty(const tLocality& locality) {
  const bool isCounty =
      locality.city.IsEmpty() && !locality.county.IsEmpty() && locality.country == "USA";
  return isCounty ? locality.county + " County" : locality.city;
}
