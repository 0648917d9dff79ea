#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/text/language.h"
#include "core/text/string.h"
#include "core/text/translations.h"

/** The files around the translator, which others know how to reach. */
struct tLanguageFiles {
  /** The first bytes, at most `limit`, of a file of the selected skin or its fallback folders. */
  std::function<std::optional<std::string>(const std::string& name, std::size_t limit)> read;
  /** For those who write language files: "translated.txt" gets all rows of the last one, and
   *  "badtranslated.txt" those that contradict each other. May be left out. */
  std::function<void(const std::string& name, const std::string& text, bool append)> report;
};

/** Translates by the language files of the skin: "FRENCH.CSV" for what the screens say and
 *  "FRENCHCities.CSV" for the names of places. Texts without a row come back as they are. Any task
 *  may ask; while a language is being loaded the old one answers. */
class tTranslator {
 public:
  void SetFiles(tLanguageFiles toUse) { files = std::move(toUse); }

  /** Sets gLanguage too. Nothing happens when the language is loaded already. */
  void SetLanguage(tLanguage language);

  /** False while no language file has anything to say. */
  bool HasTexts() const { return !empty; }

  /** `form` becomes the grammatical form of the row found, or 1. */
  tString Translate(const tString& text, int* form = nullptr) const;
  tString TranslateName(const tString& name) const;
  /** The text that has this translation. */
  tString Untranslate(const tString& text) const;

  /** All places in the order of their translated names, for searches. */
  std::shared_ptr<const tTranslations> NamesByText() const;

 private:
  struct tTables {
    tLanguage language = tLanguage::NotSet;
    tTranslations texts;
    tTranslations names;
    tTranslations namesByText;
  };
  std::shared_ptr<const tTables> Tables() const;
  tTranslations ReadFile(tLanguage language, const std::string& ending, bool names) const;

  tLanguageFiles files;
  std::shared_ptr<const tTables> tables = std::make_shared<tTables>();  // under the kernel lock
  std::atomic<bool> empty = true;  // spares most users the lock
};

tTranslator& Translator();
