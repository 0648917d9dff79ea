#include "ui/toolkit/number_entry.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "core/text/number_text.h"

tNumberEntry::tNumberEntry(const tRect& place) : tTextEntry(place) {
  Layout();
  SetValue(0);
}

void tNumberEntry::SetFormat(int from, int to, int places, bool withSign) {
  const double value = GetFloat();
  min = std::min(from, to);
  max = std::max(from, to);
  decimals = std::clamp(places, 0, 9);
  isSigned = withSign;
  Layout();
  if (HasNumber()) SetFloat(value);
}

void tNumberEntry::SetLeftAligned(bool on) {
  const double value = GetFloat();
  leftAligned = on;
  Layout();
  if (HasNumber()) SetFloat(value);
}

void tNumberEntry::Layout() {
  const std::int64_t widest = std::max(std::abs(std::int64_t{min}), std::abs(std::int64_t{max}));
  const int digits = IntText(widest).Length();
  std::vector<tPlace> to;
  if (isSigned) to.push_back({tCharacterSet::Sign, '+'});
  to.insert(
      to.end(), digits,
      leftAligned ? tPlace{tCharacterSet::BlankDigits, ' '} : tPlace{tCharacterSet::Digits, '0'});
  if (decimals > 0) {
    to.push_back({std::nullopt, DecimalSeparator()});
    to.insert(to.end(), decimals, {tCharacterSet::Digits, '0'});
  }
  SetPlaces(std::move(to));
}

double tNumberEntry::InRange(double number) const {
  const double fraction = decimals > 0 ? 1 - std::pow(10.0, -decimals) : 0;
  const double lowest = min < 0 ? min - fraction : min;
  return std::isnan(number) ? lowest : std::clamp(number, lowest, max + fraction);
}

void tNumberEntry::SetFloat(double number) {
  number = InRange(number);
  const tString digits = DecimalText(std::abs(number), decimals);
  const int width = static_cast<int>(places.size()) - (isSigned ? 1 : 0) - (decimals > 0 ? 1 : 0);
  const tString sign = isSigned ? tString(tUnit(std::signbit(number) ? '-' : '+')) : tString();
  SetText(sign +
          (leftAligned ? digits : FormatDoubleString(std::abs(number), width, decimals, '0')));
}

double tNumberEntry::GetFloat() const {
  if (!HasNumber()) return 0;
  tString number = WithDecimalPoint(content);
  for (int i = number.Length() - 1; i >= 0; --i) {
    if (number[i] == tUnit(' ') || number[i] == tUnit('+')) number.Delete(i, i);
  }
  return InRange(number.ToDouble());
}

int tNumberEntry::GetValue() const { return static_cast<int>(GetFloat()); }

void tNumberEntry::ShowInstead(const tString& text) {
  EndEdit();
  SetText(text);
}

bool tNumberEntry::HasNumber() const {
  return std::ranges::any_of(content,
                             [](tUnit unit) { return unit.page == 0 && std::isdigit(unit.code); });
}

void tNumberEntry::BeginEdit() {
  const bool hadNumber = HasNumber();
  tTextEntry::BeginEdit();
  if (!hadNumber) SetFloat(0);
}

void tNumberEntry::Accept() { SetFloat(GetFloat()); }

tString tNumberEntry::Shown() const {
  return HasNumber() ? DecimalText(GetFloat(), decimals) : content;
}
