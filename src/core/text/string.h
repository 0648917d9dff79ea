#pragma once

#include <algorithm>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/text/unit.h"

/** The instrument's text: every title, label, name and number on the screen. A value; copy it
 *  freely.
 *
 *  Built from UTF-8 as it stands in the source (`tString name = "Zürich"`); what the user shall
 *  read in his language goes through Tr() of core/text/translate.h. Texts that come from cards,
 *  wires and records are bytes with page markup: FromMarkupText.
 *
 *  A text holds at most 32,764 characters: what would make it longer is cut off. Ranges a to b
 *  include both ends. */
class tString {
 public:
  static constexpr int kMaxLength = 32764;

  tString() = default;
  tString(const char* utf8) : tString(std::string_view(utf8 ? utf8 : "")) {}
  tString(std::string_view utf8);
  tString(const std::string& utf8) : tString(std::string_view(utf8)) {}
  explicit tString(tUnit unit) : units(1, unit) {}

  /** From 8-bit text in which "|0|" and "|1|" switch the glyph page. Zeros that fill up a fixed
   *  field are dropped. */
  static tString FromMarkupText(std::string_view bytes);
  std::string ToMarkupText() const;
  std::string ToUtf8() const;

  int Length() const { return static_cast<int>(units.size()); }
  bool IsEmpty() const { return units.empty(); }
  tUnit& operator[](int i) { return units[i]; }
  tUnit operator[](int i) const { return units[i]; }
  const tUnit* begin() const { return units.data(); }
  const tUnit* end() const { return units.data() + units.size(); }
  bool operator==(const tString&) const = default;

  void Clear() { units.clear(); }
  /** Cuts the text to n characters. */
  void Truncate(int n);
  /** Appends nothing at all where not everything fits. */
  tString& operator+=(const tString& text);
  tString& operator+=(tUnit unit);
  friend tString operator+(tString a, const tString& b);
  void Insert(int i, const tString& text);
  void InsertRepeated(int i, int n, tUnit unit);
  void Delete(int a, int b);
  void ReplaceUnit(tUnit from, tUnit to);
  /** Exactly `width` characters: filled on the left, or cut on the right. */
  void PadLeft(int width, tUnit fill);
  /** Drops blanks, tabs and line ends at the end. */
  void TrimRight();

  /** -1 when there is none, as in all searches. */
  int Find(tUnit unit) const;
  /** The n-th occurrence, 1 the first. */
  int FindNth(tUnit unit, int n) const;
  /** The last character with this code, on any page. */
  int ReverseFindChar(char code) const;
  int FindString(const tString& text, int start = 0) const;
  tString Mid(int a, int b) const;

  /** Numbers as machines write them: ',' groups digits and is skipped, '.' is the decimal point.
   *  What a user typed goes through WithDecimalPoint of core/text/number_text.h first. */
  std::int32_t ToInt() const;
  double ToDouble() const;

  std::uint16_t Crc16() const;

  void ToLower();
  void ToUpper();
  void ToTitleCase();

  /** Order of at most the first n characters, then of the lengths: below, equal to or above 0.
   *  Folded, letters count without their accents; case never counts. */
  int ComparePrefix(const tString& other, int n, bool folded) const;
  /** Accents, case and white space aside. On a difference the sign is turned round: above 0 when
   *  this text sorts BEFORE the other. A text that merely goes on longer gives 1. */
  int CompareIgnoringSpaces(const tString& other) const;
  /** Numbers inside the texts count by value: "WPT 9" comes before "WPT 10". */
  int CompareNatural(const tString& other) const;

 private:
  explicit tString(std::vector<tUnit> units) : units(std::move(units)) {}
  /** How many more characters fit, at most n. */
  int Room(int n) const { return std::clamp(n, 0, kMaxLength - Length()); }

  std::vector<tUnit> units;
};

/** UTF-8, for traces and tests. */
std::ostream& operator<<(std::ostream& out, const tString& text);
