#include "make_map/writer/text.h"

#include "core/text/collation.h"
#include "core/text/utf8.h"

namespace mapmaker {
namespace {

struct tStandIn {
  char plain;
  std::u32string_view letters;
};
// clang-format off
constexpr tStandIn kStandIns[] = {
    {'\'', U"‘’ʻʼ′"}, {'"', U"“”„″"}, {'-', U"‐‑–—−•"}, {'.', U"…"},
    {' ', U"\u2009\u200B\u200E\u202F™"}, {'A', U"ĀĂĄẠẢẤẦẨẪẬẮẰẲẴẶ"}, {'a', U"āăąạảấầẩẫậắằẳẵặ"},
    {'C', U"ĆĈĊČ"}, {'c', U"ćĉċč"}, {'D', U"ĎĐ"}, {'d', U"ďđ"}, {'E', U"ĒĔĖĘĚẸẺẼẾỀỂỄỆƏЄ"},
    {'e', U"ēĕėęěẹẻẽếềểễệəє"}, {'G', U"ĜĞĠĢ"}, {'g', U"ĝğġģ"}, {'H', U"ĤĦ"}, {'h', U"ĥħ"},
    {'I', U"ĨĪĬĮİỈỊІЇ"}, {'i', U"ĩīĭįỉịıії"}, {'J', U"ĴЈ"}, {'j', U"ĵј"}, {'K', U"Ķ"},
    {'k', U"ķ"}, {'L', U"ĹĻĽĿŁ"}, {'l', U"ĺļľŀł"}, {'N', U"ŃŅŇŊ№"}, {'n', U"ńņňŋ"},
    {'O', U"ŌŎŐƠỌỎỐỒỔỖỘỚỜỞỠỢŒ"}, {'o', U"ōŏőơọỏốồổỗộớờởỡợœ"}, {'R', U"ŔŖŘ"}, {'r', U"ŕŗř"},
    {'S', U"ŚŜŞŠȘ"}, {'s', U"śŝşšș"}, {'T', U"ŢŤȚŦ"}, {'t', U"ţťțŧ"}, {'U', U"ŨŪŬŮŰŲƯỤỦỨỪỬỮỰ"},
    {'u', U"ũūŭůűųưụủứừửữự"}, {'W', U"Ŵ"}, {'w', U"ŵ"}, {'Y', U"ŶŸỲỴỶỸ"}, {'y', U"ŷỳỵỷỹ"},
    {'Z', U"ŹŻŽ"}, {'z', U"źżž"},
};
// clang-format on

tUnit TakeUnit(std::string_view& utf8) {
  const char32_t letter = TakeCodePoint(utf8);
  if (letter == '|') return '/';  // could be taken for a page mark
  const tUnit unit = UnitOf(letter);
  if (unit != '?') return unit;
  for (const tStandIn& standIn : kStandIns) {
    if (standIn.letters.find(letter) != std::u32string_view::npos) return standIn.plain;
  }
  return unit;
}

}  // namespace

std::string MarkupText(std::string_view utf8) {
  std::string text;
  for (int page = 0; !utf8.empty();) {
    const tUnit unit = TakeUnit(utf8);
    if (unit.page != page) text += unit.page == 0 ? "|0|" : "|1|";
    page = unit.page;
    text += static_cast<char>(unit.code);
  }
  return text;
}

std::u16string SortKey(std::string_view utf8) {
  std::u16string key;
  while (!utf8.empty()) key += CollationWeight(TakeUnit(utf8), true);
  return key;
}

bool CanBeShown(std::string_view utf8) {
  while (!utf8.empty()) {
    const bool asked = utf8.front() == '?';
    if (TakeUnit(utf8) == '?' && !asked) return false;
  }
  return true;
}

}  // namespace mapmaker
