#include "core/text/string.h"

#include <cassert>
#include <ostream>

#include "core/checksum.h"
#include "core/text/plain_letters.h"
#include "core/text/utf8.h"

tString::tString(std::string_view utf8) {
  units.reserve(std::min<std::size_t>(utf8.size(), kMaxLength));
  while (!utf8.empty() && Length() < kMaxLength) {
    TakeUnits(utf8, [this](tUnit unit) { units.push_back(unit); });
  }
  Truncate(kMaxLength);
}

tString tString::FromMarkupText(std::string_view bytes) {
  tString text;
  text.units.reserve(std::min<std::size_t>(bytes.size(), kMaxLength));
  int page = 0;
  for (std::size_t i = 0; i < bytes.size() && text.Length() < kMaxLength; ++i) {
    const bool mark = bytes[i] == '|' && i + 2 < bytes.size() && bytes[i + 2] == '|' &&
                      bytes[i + 1] >= '0' && bytes[i + 1] <= '9';
    if (mark) {
      page = bytes[i + 1] == '1' ? 1 : 0;
      i += 2;
    } else {
      text.units.emplace_back(page, bytes[i]);
    }
  }
  while (!text.IsEmpty() && text.units.back().code == 0) text.units.pop_back();
  return text;
}

std::string tString::ToMarkupText() const {
  std::string bytes;
  bytes.reserve(units.size());
  int page = 0;
  for (tUnit unit : units) {
    if (unit.page != page) {
      page = unit.page;
      bytes += '|';
      bytes += static_cast<char>('0' + page);
      bytes += '|';
    }
    bytes += static_cast<char>(unit.code);
  }
  return bytes;
}

std::string tString::ToUtf8() const {
  std::string utf8;
  utf8.reserve(units.size());
  for (tUnit unit : units) AppendCodePoint(utf8, CodePointOf(unit));
  return utf8;
}

void tString::Truncate(int n) {
  if (n < Length()) units.resize(std::max(n, 0));
}

tString& tString::operator+=(const tString& text) {
  if (Length() + text.Length() <= kMaxLength) Insert(Length(), text);
  return *this;
}

tString operator+(tString a, const tString& b) {
  a.Insert(a.Length(), b);
  return a;
}

tString& tString::operator+=(tUnit unit) {
  if (Length() < kMaxLength) units.push_back(unit);
  return *this;
}

void tString::Insert(int i, const tString& text) {
  assert(i >= 0 && i <= Length());
  if (&text == this) return Insert(i, tString(text));
  units.insert(units.begin() + i, text.units.begin(), text.units.begin() + Room(text.Length()));
}

void tString::InsertRepeated(int i, int n, tUnit unit) {
  assert(i >= 0 && i <= Length());
  units.insert(units.begin() + i, Room(n), unit);
}

void tString::Delete(int a, int b) {
  a = std::max(a, 0);
  b = std::min(b, Length() - 1);
  if (a <= b) units.erase(units.begin() + a, units.begin() + b + 1);
}

void tString::ReplaceUnit(tUnit from, tUnit to) { std::ranges::replace(units, from, to); }

void tString::PadLeft(int width, tUnit fill) {
  InsertRepeated(0, width - Length(), fill);
  Truncate(width);
}

void tString::TrimRight() {
  constexpr tUnit kBlanks[] = {' ', '\t', '\n', '\r'};
  while (!IsEmpty() && std::ranges::count(kBlanks, units.back())) units.pop_back();
}

int tString::Find(tUnit unit) const { return FindNth(unit, 1); }

int tString::FindNth(tUnit unit, int n) const {
  for (int i = 0; i < Length(); ++i) {
    if (units[i] == unit && --n == 0) return i;
  }
  return -1;
}

int tString::ReverseFindChar(char code) const {
  for (int i = Length() - 1; i >= 0; --i) {
    if (units[i].code == static_cast<std::uint8_t>(code)) return i;
  }
  return -1;
}

int tString::FindString(const tString& text, int start) const {
  if (start < 0 || start > Length()) return -1;
  const auto found = std::search(begin() + start, end(), text.begin(), text.end());
  return found == end() && !text.IsEmpty() ? -1 : static_cast<int>(found - begin());
}

tString tString::Mid(int a, int b) const {
  a = std::max(a, 0);
  b = std::min(b, Length() - 1);
  return a <= b ? tString(std::vector<tUnit>(begin() + a, begin() + b + 1)) : tString();
}

std::uint16_t tString::Crc16() const {
  std::vector<std::uint8_t> bytes;
  bytes.reserve(2 * units.size());
  for (tUnit unit : units) bytes.insert(bytes.end(), {unit.page, unit.code});
  return ::Crc16(bytes);
}

std::ostream& operator<<(std::ostream& out, const tString& text) { return out << text.ToUtf8(); }
