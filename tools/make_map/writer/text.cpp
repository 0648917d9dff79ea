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
  while (!utf8.empty()) {
    const char32_t codePoint = TakeCodePoint(utf8);
    if (!HasGlyph(codePoint) && PlainLetters(codePoint) == "?") return false;
  }
  return true;
}

}  // namespace mapmaker
