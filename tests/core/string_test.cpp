#include "core/text/string.h"

#include <gtest/gtest.h>

#include "core/text/collation.h"
#include "core/text/language.h"
#include "core/text/number_text.h"

namespace {

struct tInLanguage {
  explicit tInLanguage(tLanguage language) { gLanguage = language; }
  ~tInLanguage() { gLanguage = tLanguage::English; }
};

TEST(String, PageMarkupThereAndBack) {
  struct {
    std::string_view bytes;
    int length;
    std::string_view again;
  } const cases[] = {{"A|1|B|0|C", 3, "A|1|B|0|C"},
                     {"|5|x", 1, "x"},
                     {"a|b", 3, "a|b"},
                     {"a|1", 3, "a|1"},
                     {std::string_view("AB\0\0", 4), 2, "AB"}};
  for (auto& c : cases) {
    const tString text = tString::FromMarkupText(c.bytes);
    EXPECT_EQ(text.Length(), c.length) << c.bytes;
    EXPECT_EQ(text.ToMarkupText(), c.again);
  }
}

TEST(String, SourceTextKeepsItsLettersOnEitherPage) {
  for (const char* utf8 :
       {"Zürich", "Příliš žluťoučký kůň", "Съешь ещё этих мягких булок", "|1|"}) {
    EXPECT_EQ(tString(utf8).ToUtf8(), utf8);
  }
  EXPECT_EQ(tString("東"), "?");
  // What the fonts lack is written plainly.
  EXPECT_EQ(tString("Brașov, Rīga, Bœuf, “e\u0301”"), "Brasov, Riga, Boeuf, \"e\"");
  EXPECT_EQ(tString("Θάσος, ΨΑΡΆ, Χίος"), "Thasos, PsARA, Chios");
  EXPECT_EQ(tString("a\xFF"), "aÿ");  // no UTF-8: taken as ISO 8859-1
}

TEST(String, EditsStayInsideTheLongestText) {
  const tString full(std::string(40000, 'x'));
  EXPECT_EQ(full.Length(), tString::kMaxLength);
  EXPECT_EQ((full + "tail").Length(), tString::kMaxLength);
  tString text = full;
  text += "tail";
  text.Insert(5, "middle");
  text.InsertRepeated(0, 40000, '-');
  EXPECT_EQ(text, full);
}

TEST(String, EditsAndSearches) {
  tString text = "depth 12 ft \r\n";
  text.TrimRight();
  text.Delete(5, 7);
  EXPECT_EQ(text, "depth ft");
  EXPECT_EQ(text.Mid(3, 2), "");
  EXPECT_EQ(text.Mid(6, 99), "ft");
  EXPECT_EQ(text.FindString("t", 4), 7);
  EXPECT_EQ(text.FindString("", 8), 8);
  EXPECT_EQ(text.FindString("fathom"), -1);
  EXPECT_EQ(text.FindNth('t', 2), 7);
  EXPECT_EQ(text.ReverseFindChar('h'), 4);
  text.Insert(5, text);
  EXPECT_EQ(text, "depthdepth ft ft");
}

TEST(String, NumbersAreRead) {
  struct {
    const char* text;
    int whole;
    double value;
  } const cases[] = {{"  -42", 42, 42},
                     {"-4,200", -4200, -4200},
                     {"12a3", 12, 12},
                     {"1,234.5", 1234, 1234.5},
                     {"-0.25x", 0, -0.25},
                     {"", 0, 0},
                     {"99999999999", INT32_MAX, 99999999999.0}};
  for (auto& c : cases) {
    EXPECT_EQ(tString(c.text).ToInt(), c.whole) << c.text;
    EXPECT_EQ(tString(c.text).ToDouble(), c.value) << c.text;
  }
}

TEST(NumberText, Numbers) {
  EXPECT_EQ(GroupedText(-1234567), "-1,234,567");
  EXPECT_EQ(GroupedText(-123), "-123");
  EXPECT_EQ(GroupedText(0), "0");
  EXPECT_EQ(PaddedIntText(-5, 4), "-005");
  EXPECT_EQ(PaddedIntText(12345, 3), "123");
  EXPECT_EQ(FormatIntString(-5, 4, '0'), "00-5");
  EXPECT_EQ(DecimalText(2.5, 0), "3");
  EXPECT_EQ(DecimalText(-2.5, 0), "-3");
  EXPECT_EQ(DecimalText(-0.001, 2), "-0.00");
  EXPECT_EQ(LevelText(-0.04, 1), "0.0");
  EXPECT_EQ(LevelText(-0.06, 1), "-0.1");
  EXPECT_EQ(FormatDoubleString(3.14159, 5, 2), "  3.14");
}

TEST(NumberText, WhatTheUserSeesHeCanTypeAgain) {
  const tInLanguage french(tLanguage::French);
  EXPECT_EQ(DecimalText(2.345, 1), "2,3");
  EXPECT_EQ(GroupedText(1996), "1996") << "1,996 would be two";
  EXPECT_EQ(WithDecimalPoint(DecimalText(12345.67, 2)).ToDouble(), 12345.67);
}

TEST(NumberText, FitsTheField) {
  struct {
    double x;
    int decimals;
    const char* shown;
  } const cases[] = {{5.678, 2, "5.68"}, {56.78, 2, "56.8"}, {567.8, 2, "568"},
                     {12345, 2, "999"},  {-1000, 0, "-99"},  {-12.34, 1, "-12"}};
  for (auto& c : cases) EXPECT_EQ(FormatDoubleFitted(c.x, 3, c.decimals), c.shown);
}

TEST(NumberText, ByteSizes) {
  struct {
    std::int64_t size;
    const char* shown;
  } const cases[] = {
      {0, "0 B"},      {1024, "1,024 B"},    {1025, "1 K"},    {1536, "1.5 K"},
      {10240, "10 K"}, {1048576, "1,024 K"}, {3145728, "3 M"}, {std::int64_t{7} << 30, "7,168 M"}};
  for (auto& c : cases) EXPECT_EQ(FormatByteSize(c.size, " M", " K", " B"), c.shown);
}

TEST(Collation, CaseOnBothPages) {
  tString text = "NEW YORK-CITY O'NEIL ÅLAND GIEßEN ŽILINA ЁЛКА";
  text.ToTitleCase();
  EXPECT_EQ(text, "New York-City O'neil Åland Gießen Žilina Ёлка");
  text.ToUpper();
  EXPECT_EQ(text, "NEW YORK-CITY O'NEIL ÅLAND GIEßEN ŽILINA ЁЛКА");
}

TEST(Collation, NamesSortAsAReaderExpects) {
  EXPECT_EQ(tString("eclair").ComparePrefix("Éclair", 6, true), 0);
  EXPECT_LT(tString("eclair").ComparePrefix("Éclair", 6, false), 0);
  EXPECT_LT(tString("Čáslav").ComparePrefix("Dačice", 9, false), 0);
  EXPECT_GT(tString("Čáslav").ComparePrefix("Cheb", 9, false), 0);
  EXPECT_LT(tString("Елена").ComparePrefix("Жуков", 9, false), 0);
  EXPECT_LT(tString("AB").ComparePrefix("ABC", 3, true), 0);
  EXPECT_EQ(tString("AB").ComparePrefix("ABC", 2, true), 0);
}

TEST(Collation, SpacesAsideTheSignIsTurned) {
  EXPECT_EQ(tString("A B").CompareIgnoringSpaces("ab "), 0);
  EXPECT_GT(tString("A").CompareIgnoringSpaces("B"), 0);
  EXPECT_EQ(tString("AB").CompareIgnoringSpaces("A"), 1);
  EXPECT_NE(tString("Вест").CompareIgnoringSpaces("Гест"), 0);
}

TEST(Collation, NumbersInNamesCountByValue) {
  EXPECT_LT(tString("WPT 9").CompareNatural("WPT 10"), 0);
  EXPECT_EQ(tString("WPT 010").CompareNatural("WPT 10"), 0);
  EXPECT_GT(tString("WPT 1").CompareNatural("WPT A"), 0);
  EXPECT_LT(tString("WPT").CompareNatural("WPT 0"), 0);
}

TEST(Collation, LettersSpinInOrder) {
  EXPECT_EQ(NextCollationUnit('a'), tUnit(0, 0xC0));
  EXPECT_EQ(NextCollationUnit('9'), 'A');
  EXPECT_EQ(PrevCollationUnit('A'), '9');
  EXPECT_EQ(NextCollationUnit('\t'), tUnit(0, 3));  // one that has no place begins at the bottom
}

}  // namespace
