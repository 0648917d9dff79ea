#include "core/text/letter_case.h"

#include <algorithm>

#include "core/text/utf8.h"

namespace {

/** Small letters in even steps, all as far from their capitals. */
struct tRun {
  char16_t first, last;
  int step;
  int toCapital;
};
constexpr tRun kRuns[] = {
    {u'a', u'z', 1, -32}, {u'à', u'ö', 1, -32}, {u'ø', u'þ', 1, -32}, {u'ÿ', u'ÿ', 1, 121},
    {u'ā', u'į', 2, -1},  {u'ĳ', u'ķ', 2, -1},  {u'ĺ', u'ň', 2, -1},  {u'ŋ', u'ŷ', 2, -1},
    {u'ź', u'ž', 2, -1},  {u'ơ', u'ơ', 1, -1},  {u'ư', u'ư', 1, -1},  {u'ǎ', u'ǜ', 2, -1},
    {u'ǟ', u'ǯ', 2, -1},  {u'ǹ', u'ȟ', 2, -1},  {u'ȣ', u'ȳ', 2, -1},  {u'ά', u'ά', 1, -38},
    {u'έ', u'ί', 1, -37}, {u'α', u'ρ', 1, -32}, {u'σ', u'ϋ', 1, -32}, {u'ό', u'ό', 1, -64},
    {u'ύ', u'ώ', 1, -63}, {u'а', u'я', 1, -32}, {u'ѐ', u'џ', 1, -80}, {u'ѡ', u'ҁ', 2, -1},
    {u'ҋ', u'ҿ', 2, -1},  {u'ӂ', u'ӎ', 2, -1},  {u'ӑ', u'ԯ', 2, -1}, {u'ա', u'ֆ', 1, -48},
    {u'ḁ', u'ẕ', 2, -1},  {u'ạ', u'ỿ', 2, -1},
};

}  // namespace

char32_t CapitalOf(char32_t letter) {
  const auto* run =
      std::ranges::lower_bound(kRuns, letter, {}, [](const tRun& r) -> char32_t { return r.last; });
  if (run == std::end(kRuns) || letter < run->first || (letter - run->first) % run->step)
    return letter;
  return letter + char32_t(run->toCapital);
}

std::string InCapitals(std::string_view utf8) {
  std::string capitals;
  capitals.reserve(utf8.size());
  while (!utf8.empty()) AppendCodePoint(capitals, CapitalOf(TakeCodePoint(utf8)));
  return capitals;
}

bool IsSameInAnyCase(std::string_view a, std::string_view b) {
  return InCapitals(a) == InCapitals(b);
}
