#include "core/text/built_in_texts.h"

#include <mutex>
#include <unordered_map>

#include "core/embed.h"

EMBED_FILE(frenchTexts, LANGUAGE_TABLES "/french.tsv");
EMBED_FILE(germanTexts, LANGUAGE_TABLES "/german.tsv");
EMBED_FILE(spanishTexts, LANGUAGE_TABLES "/spanish.tsv");
EMBED_FILE(italianTexts, LANGUAGE_TABLES "/italian.tsv");
EMBED_FILE(danishTexts, LANGUAGE_TABLES "/danish.tsv");
EMBED_FILE(swedishTexts, LANGUAGE_TABLES "/swedish.tsv");
EMBED_FILE(russianTexts, LANGUAGE_TABLES "/russian.tsv");
EMBED_FILE(czechTexts, LANGUAGE_TABLES "/czech.tsv");
EMBED_FILE(dutchTexts, LANGUAGE_TABLES "/dutch.tsv");
EMBED_FILE(finnishTexts, LANGUAGE_TABLES "/finnish.tsv");

namespace {

/** English is the source text itself. */
const std::uint8_t* const kTables[kBuiltInLanguages] = {
    nullptr,      frenchTexts,  germanTexts, spanishTexts, italianTexts, danishTexts,
    swedishTexts, russianTexts, czechTexts,  dutchTexts,   finnishTexts};

struct tHash : std::hash<std::string_view> {
  using is_transparent = void;
};
using tTexts = std::unordered_map<std::string, tString, tHash, std::equal_to<>>;

std::string WithNewLines(std::string_view field) {
  std::string text;
  for (std::size_t i = 0; i < field.size(); ++i) {
    const bool newLine = field.substr(i, 2) == "\\n";
    text += newLine ? '\n' : field[i];
    i += newLine;
  }
  return text;
}

tTexts Parse(std::string_view table) {
  tTexts texts;
  while (!table.empty()) {
    const std::string_view line = table.substr(0, table.find('\n'));
    table.remove_prefix(std::min(line.size() + 1, table.size()));
    const std::size_t tab = line.find('\t');
    if (tab == std::string_view::npos) continue;
    texts.emplace(WithNewLines(line.substr(0, tab)), WithNewLines(line.substr(tab + 1)));
  }
  return texts;
}

/** Read when the language is first asked for. Nothing in there gives way to another task, so that
 *  the flag never holds one up. */
const tTexts& TextsOf(int slot) {
  static std::once_flag read[kBuiltInLanguages];
  static tTexts texts[kBuiltInLanguages];
  std::call_once(read[slot],
                 [slot] { texts[slot] = Parse(reinterpret_cast<const char*>(kTables[slot])); });
  return texts[slot];
}

}  // namespace

const tString* FindBuiltInText(std::string_view english, tLanguage language) {
  const int slot = BuiltInSlot(language);
  if (slot == 0) return nullptr;
  const tTexts& texts = TextsOf(slot);
  const auto found = texts.find(english);
  if (found != texts.end()) return &found->second;
  TranslationMissed().Tell(english);
  return nullptr;
}

tNews<std::string_view>& TranslationMissed() {
  static auto& news = *new tNews<std::string_view>;  // tasks still translate as the process exits
  return news;
}
