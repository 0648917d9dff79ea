#include <span>

#include "core/text/collation.h"
#include "core/text/string.h"

namespace {

using tUnits = std::span<const tUnit>;

bool IsSpace(tUnit unit) { return unit.code == ' ' || (unit.code >= '\t' && unit.code <= '\r'); }
bool IsDigit(tUnit unit) { return unit.page == 0 && unit.code >= '0' && unit.code <= '9'; }

/** The text from its first character that is no white space. */
tUnits SkipSpaces(tUnits rest) {
  while (!rest.empty() && IsSpace(rest.front())) rest = rest.subspan(1);
  return rest;
}

/** Takes the digits off the rest and gives them without leading zeros; one is left of zero. */
tUnits TakeNumber(tUnits& rest) {
  std::size_t n = 0;
  while (n < rest.size() && IsDigit(rest[n])) ++n;
  tUnits number = rest.first(n);
  rest = rest.subspan(n);
  while (number.size() > 1 && number.front() == '0') number = number.subspan(1);
  return number;
}

int Sign(int difference) { return (difference > 0) - (difference < 0); }

int CompareWeights(tUnits a, tUnits b, bool folded) {
  for (std::size_t i = 0; i < a.size(); ++i) {
    const int difference = CollationWeight(a[i], folded) - CollationWeight(b[i], folded);
    if (difference != 0) return Sign(difference);
  }
  return 0;
}

int CompareNumbers(tUnits a, tUnits b) {
  if (a.size() != b.size()) return a.size() < b.size() ? -1 : 1;
  return CompareWeights(a, b, false);
}

}  // namespace

void tString::ToLower() { std::ranges::transform(units, units.begin(), LowerCase); }
void tString::ToUpper() { std::ranges::transform(units, units.begin(), UpperCase); }

void tString::ToTitleCase() {
  constexpr tUnit kSharpS(0, 0xDF);  // a letter without a capital
  bool wordStarts = true;
  for (tUnit& unit : units) {
    const bool insideWord = LowerCase(unit) != UpperCase(unit) || unit == '\'' || unit == kSharpS;
    unit = wordStarts ? UpperCase(unit) : LowerCase(unit);
    wordStarts = !insideWord;
  }
}

int tString::ComparePrefix(const tString& other, int n, bool folded) const {
  const int common = std::clamp(n, 0, std::min(Length(), other.Length()));
  const int order = CompareWeights(tUnits(units).first(common), other.units, folded);
  return order != 0 || common >= n ? order : Sign(Length() - other.Length());
}

int tString::CompareIgnoringSpaces(const tString& other) const {
  tUnits mine = SkipSpaces(units);
  tUnits others = SkipSpaces(other.units);
  while (!mine.empty() && !others.empty()) {
    const int difference =
        CollationWeight(others.front(), true) - CollationWeight(mine.front(), true);
    if (difference != 0) return difference;
    mine = SkipSpaces(mine.subspan(1));
    others = SkipSpaces(others.subspan(1));
  }
  return !mine.empty() - !others.empty();
}

int tString::CompareNatural(const tString& other) const {
  tUnits mine = units;
  tUnits others = other.units;
  while (!mine.empty() && !others.empty()) {
    int order;
    if (IsDigit(mine.front()) || IsDigit(others.front())) {
      const tUnits myNumber = TakeNumber(mine);
      order = CompareNumbers(myNumber, TakeNumber(others));
    } else {
      order = CompareWeights(mine.first(1), others.first(1), false);
      mine = mine.subspan(1);
      others = others.subspan(1);
    }
    if (order != 0) return order;
  }
  return !mine.empty() - !others.empty();
}
