#include "core/text/collation.h"

#include <array>

#include "core/text/page1.h"

namespace {

constexpr std::uint16_t kNoWeight = 32767;  // does not take part in the order
constexpr std::uint16_t kHighest = 32766;

/** Characters whose weights rise in even steps. */
struct tRun {
  char16_t first, last;
  std::uint16_t weight, step;
};
constexpr tRun kRuns[] = {
    {0x00, 0x00, 0, 0},   {0x01, 0x01, kHighest, 0}, {0x02, 0x06, 1, 1},   {'\n', '\n', 10, 0},
    {'\r', '\r', 10, 0},  {' ', '/', 10, 10},        {':', '@', 170, 10},  {'[', '`', 240, 10},
    {'{', '~', 300, 10},  {u'¡', u'¡', 340, 0},      {u'°', u'°', 350, 0}, {u'¿', u'¿', 360, 0},
    {'0', '9', 370, 10},  {'A', 'N', 470, 10},       {'O', 'Z', 620, 10},  {u'À', u'Ä', 472, 1},
    {u'Ç', u'Ç', 492, 0}, {u'È', u'Ë', 512, 1},      {u'Ì', u'Ï', 552, 1}, {u'Ñ', u'Ñ', 610, 0},
    {u'Ò', u'Ö', 622, 1}, {u'ß', u'ß', 662, 0},      {u'Ù', u'Ü', 682, 1}, {u'Ý', u'Ý', 722, 0},
    {u'ÿ', u'ÿ', 723, 0}, {u'Æ', u'Æ', 740, 0},      {u'Ø', u'Ø', 750, 0}, {u'Å', u'Å', 760, 0},
    {u'Ð', u'Ð', 770, 0}, {u'Ą', u'Ą', 478, 0},      {u'Ć', u'Ć', 494, 0}, {u'Č', u'Č', 496, 0},
    {u'Ď', u'Ď', 504, 0}, {u'Đ', u'Đ', 506, 0},      {u'Ě', u'Ě', 516, 0}, {u'Ę', u'Ę', 518, 0},
    {u'Ľ', u'Ľ', 584, 0}, {u'Ł', u'Ł', 586, 0},      {u'Ń', u'Ń', 604, 0}, {u'Ň', u'Ň', 606, 0},
    {u'Ő', u'Ő', 628, 0}, {u'Ŕ', u'Ŕ', 654, 0},      {u'Ř', u'Ř', 656, 0}, {u'Ś', u'Ś', 664, 0},
    {u'Š', u'Š', 666, 0}, {u'Ť', u'Ť', 674, 0},      {u'Ů', u'Ů', 686, 0}, {u'Ű', u'Ű', 688, 0},
    {u'Ź', u'Ź', 734, 0}, {u'Ż', u'Ż', 736, 0},      {u'Ž', u'Ž', 738, 0}, {u'А', u'Я', 800, 10},
    {u'Ё', u'Ё', 855, 0}, {u'Є', u'Є', 856, 0},      {u'І', u'І', 882, 0}, {u'Ї', u'Ї', 884, 0},
};

/** Letters that fold to a base letter; all others stand for themselves. */
struct tFold {
  char16_t base;
  const char16_t* letters;
};
constexpr tFold kFolds[] = {
    {'A', u"ÀÁÂÃÄÅÆĄ"}, {'C', u"ÇĆČ"},    {'D', u"ÐĎĐ"},     {'E', u"ÈÉÊËĚĘ"}, {'I', u"ÌÍÎÏ"},
    {'L', u"ĽŁ"},       {'N', u"ÑŃŇ"},    {'O', u"ÒÓÔÕÖØŐ"}, {'R', u"ŔŘ"},     {'S', u"ßŚŠ"},
    {'T', u"Ť"},        {'U', u"ÙÚÛÜŮŰ"}, {'Y', u"Ýÿ"},      {'Z', u"ŹŻŽ"},    {u'Е', u"Ё"},
};

constexpr int kCaseDistance = 0x20;

/** On both pages a small letter lies 0x20 above its capital. */
constexpr bool IsCapital(tUnit unit) {
  const int c = unit.code;
  if (c < 0x80) return c >= 'A' && c <= 'Z';
  if (unit.page == 0) return c >= 0xC0 && c <= 0xDD && c != 0xD7;
  return (c <= 0x9F || (c >= 0xC0 && c <= 0xDF)) && kPage1CodePoints[c] != 0;
}

constexpr tUnit Capital(tUnit unit) {
  const tUnit capital(unit.page, unit.code - kCaseDistance);
  return unit.code >= kCaseDistance && IsCapital(capital) ? capital : unit;
}

constexpr char16_t CodePoint(tUnit unit) {
  return unit.page == 0 ? unit.code : kPage1CodePoints[unit.code];
}

constexpr char16_t Base(char16_t letter) {
  for (const tFold& fold : kFolds) {
    for (const char16_t* l = fold.letters; *l; ++l) {
      if (*l == letter) return fold.base;
    }
  }
  return letter;
}

constexpr std::uint16_t Weight(tUnit unit, bool folded) {
  char16_t letter = CodePoint(Capital(unit));
  if (unit.page == 1 && letter == 0) return kNoWeight;
  if (folded) letter = Base(letter);
  for (const tRun& run : kRuns) {
    if (letter >= run.first && letter <= run.last) {
      return static_cast<std::uint16_t>(run.weight + (letter - run.first) * run.step);
    }
  }
  return kNoWeight;
}

constexpr int kCharacters = kGlyphPages * 256;
constexpr tUnit UnitAt(int index) { return {index >> 8, index & 0xFF}; }

template <bool kFolded>
constexpr auto kWeights = [] {
  std::array<std::uint16_t, kCharacters> weights{};
  for (int i = 0; i < kCharacters; ++i) weights[i] = Weight(UnitAt(i), kFolded);
  return weights;
}();

}  // namespace

tUnit LowerCase(tUnit unit) {
  return IsCapital(unit) ? tUnit(unit.page, unit.code + kCaseDistance) : unit;
}

tUnit UpperCase(tUnit unit) {
  if (unit == tUnit(0, 0xFF)) return 'Y';  // the capital of y with diaeresis is on neither page
  return Capital(unit);
}

std::uint16_t CollationWeight(tUnit unit, bool folded) {
  const int index = (unit.page & 1) << 8 | unit.code;
  return folded ? kWeights<true>[index] : kWeights<false>[index];
}

tUnit NextCollationUnit(tUnit unit) {
  int weight = CollationWeight(unit, false);
  if (weight > kHighest) weight = 1;
  int best = -1;
  for (int i = 0; i < kCharacters; ++i) {
    const int w = kWeights<false>[i];
    if (w > weight && (best < 0 || w < kWeights<false>[best])) best = i;
  }
  return UnitAt(best);
}

tUnit PrevCollationUnit(tUnit unit) {
  int weight = CollationWeight(unit, false);
  if (weight == 0) weight = kHighest;
  int best = -1;
  for (int i = 0; i < kCharacters; ++i) {
    const int w = kWeights<false>[i];
    if (w < weight && (best < 0 || w > kWeights<false>[best])) best = i;
  }
  return UnitAt(best);
}
