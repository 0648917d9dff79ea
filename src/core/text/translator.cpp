#include "core/text/translator.h"

#include <algorithm>

#include "core/kernel_lock.h"

namespace {

constexpr std::size_t kLongestFile = 2'097'152;

std::string Arrow(const tTranslation& row) {
  return row.key.ToMarkupText() + "->" + row.text.ToMarkupText();
}

}  // namespace

std::shared_ptr<const tTranslator::tTables> tTranslator::Tables() const {
  tKernelLock lock;
  return tables;
}

void tTranslator::SetLanguage(tLanguage language) {
  if (Tables()->language == language) return;

  auto loaded = std::make_shared<tTables>();
  loaded->language = language;
  loaded->texts = ReadFile(language, ".CSV", false);
  loaded->names = ReadFile(language, "Cities.CSV", true);
  loaded->namesByText.assign(loaded->names.rbegin(), loaded->names.rend());
  std::ranges::stable_sort(loaded->namesByText, [](const tTranslation& a, const tTranslation& b) {
    return a.text.ComparePrefix(b.text, tString::kMaxLength, true) < 0;
  });

  tKernelLock lock;
  empty = loaded->texts.empty() && loaded->names.empty();
  tables = std::move(loaded);
  gLanguage = language;
}

tTranslations tTranslator::ReadFile(tLanguage language, const std::string& ending,
                                    bool names) const {
  const std::string keyword = LanguageKeyword(language);
  const auto bytes = files.read ? files.read(keyword + ending, kLongestFile) : std::nullopt;
  if (!bytes) return {};
  const auto report = [&](const std::string& name, const std::string& text, bool append) {
    if (files.report) files.report(name, text, append);
  };
  tTranslations rows = ReadTranslations(*bytes, names, [&](auto& held, auto& other) {
    report("badtranslated.txt", keyword + ": " + Arrow(held) + "  and   " + Arrow(other) + "\n",
           true);
  });
  std::string all;
  for (std::size_t i = 0; i < rows.size() && files.report; ++i) {
    all += keyword + ":" + std::to_string(i) + " " + Arrow(rows[i]) + "\n";
  }
  report("translated.txt", all, false);
  return rows;
}

tString tTranslator::Translate(const tString& text, int* form) const {
  if (form) *form = 1;
  if (empty || text.IsEmpty()) return text;
  const auto held = Tables();
  const tTranslation* row = FindTranslation(held->texts, text);
  if (row && form) *form = row->form;
  return row ? row->text : text;
}

tString tTranslator::TranslateName(const tString& name) const {
  if (empty || name.IsEmpty()) return name;
  const auto held = Tables();
  const tTranslation* row = FindTranslation(held->names, name);
  return row ? row->text : name;
}

tString tTranslator::Untranslate(const tString& text) const {
  if (empty || text.IsEmpty()) return text;
  const auto held = Tables();
  const auto row = std::ranges::find_if(
      held->texts, [&](const tTranslation& r) { return r.text.CompareIgnoringSpaces(text) == 0; });
  return row != held->texts.end() ? row->key : text;
}

std::shared_ptr<const tTranslations> tTranslator::NamesByText() const {
  const auto held = Tables();
  return {held, &held->namesByText};
}

tTranslator& Translator() {
  static tTranslator translator;
  return translator;
}
