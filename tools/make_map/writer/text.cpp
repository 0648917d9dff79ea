#include "make_map/writer/text.h"

#include "core/text/collation.h"
#include "core/text/plain_letters.h"

namespace mapmaker {

std::string MarkupText(std::string_view utf8) {
  std::string text;
  int page = 0;
  const auto write = [&](tUnit unit) {
    if (unit == '|') unit = '/';  // could be taken for a page mark
    if (unit.page != page) text += unit.page == 0 ? "|0|" : "|1|";
    page = unit.page;
    text += static_cast<char>(unit.code);
  };
  while (!utf8.empty()) TakeUnits(utf8, write);
  return text;
}

std::u16string SortKey(std::string_view utf8) {
  std::u16string key;
  while (!utf8.empty()) {
    TakeUnits(utf8, [&](tUnit unit) { key += CollationWeight(unit, true); });
  }
  return key;
}

bool CanBeShown(std::string_view utf8) {
  // The unit writes Greek in Latin letters, but "Piraeus" is what a visitor looks for.
  const auto isGreek = [](char32_t codePoint) { return codePoint >= 0x370 && codePoint < 0x400; };
  while (!utf8.empty()) {
    const char32_t codePoint = TakeCodePoint(utf8);
    if (isGreek(codePoint)) return false;
    if (!HasGlyph(codePoint) && PlainLetters(codePoint) == "?") return false;
  }
  return true;
}

}  // namespace mapmaker
