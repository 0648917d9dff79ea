#include "make_map/writer/text.h"

#include "core/text/collation.h"
#include "core/text/utf8.h"

namespace mapmaker {
namespace {

struct tStandIn {
  char plain;
  std::u32string_view letters;
};
constexpr tStandIn kStandIns[] = {
    {'\'', U"‘’ʻʼ"}, {'"', U"“”„"}, {'-', U"‐‑–—"}, {'A', U"ĀĂ"}, {'a', U"āă"},
    {'E', U"ĒĖ"},    {'e', U"ēė"},  {'G', U"ĞĢ"},   {'g', U"ğģ"}, {'I', U"ĪĮİ"},
    {'i', U"īįı"},   {'K', U"Ķ"},   {'k', U"ķ"},    {'L', U"ĻĹ"}, {'l', U"ļĺ"},
    {'N', U"Ņ"},     {'n', U"ņ"},   {'O', U"ŌŒ"},   {'o', U"ōœ"}, {'S', U"ŞȘ"},
    {'s', U"şș"},    {'T', U"ŢȚ"},  {'t', U"ţț"},   {'U', U"ŪŲ"}, {'u', U"ūų"},
};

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
