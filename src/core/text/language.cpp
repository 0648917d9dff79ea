#include "core/text/language.h"

std::atomic<tLanguage> gLanguage = tLanguage::English;

namespace {

constexpr const char* kKeywords[kLanguages] = {
    "ENGLISH", "FRENCH", "GERMAN",  "SPANISH", "ITALIAN",    "DANISH",    "SWEDISH",   "RUSSIAN",
    "CZECH",   "DUTCH",  "FINNISH", "GREEK",   "UK_ENGLISH", "NORWEGIAN", "PORTUGUESE"};

}  // namespace

const char* LanguageKeyword(tLanguage language) {
  const auto index = static_cast<unsigned>(language);
  return kKeywords[index < kLanguages ? index : 0];
}

char DecimalSeparator() {
  switch (gLanguage) {
    case tLanguage::English:
    case tLanguage::UkEnglish:
    case tLanguage::NotSet:
      return '.';
    default:
      return ',';
  }
}
