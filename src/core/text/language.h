#pragma once

#include <atomic>
#include <cstdint>

/** In the order of the language files, the settings and the tables of the skins. */
enum class tLanguage : std::int32_t {
  English,
  French,
  German,
  Spanish,
  Italian,
  Danish,
  Swedish,
  Russian,
  Czech,
  Dutch,
  Finnish,
  Greek,
  UkEnglish,
  Norwegian,
  Portuguese,
  NotSet = 16,  // until the user has chosen
};

constexpr int kLanguages = 15;
/** Languages whose texts are built in; the others read theirs from the skin, over the English. */
constexpr int kBuiltInLanguages = 11;

/** The language that numbers and texts are written in. The translator sets it. */
extern std::atomic<tLanguage> gLanguage;

/** Where a language stands in every table of built-in texts: English for those that have none and
 *  for numbers that are no language. */
constexpr int BuiltInSlot(tLanguage language) {
  const int index = static_cast<int>(language);
  return index >= 0 && index < kBuiltInLanguages ? index : 0;
}

/** As in the names of language files: "ENGLISH". */
const char* LanguageKeyword(tLanguage language);

/** '.' or ',' as the current language writes it. */
char DecimalSeparator();
