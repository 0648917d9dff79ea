#include "nav/nmea0183/line.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "core/geo/rounding.h"
#include "core/text/collation.h"

namespace {

/** From 'а' to 'я', as seamen's charts write them. */
constexpr std::string_view kCyrillic[] = {
    "a", "b", "v", "g", "d", "e",  "zh", "z",  "i",  "y",    "k", "l", "m", "n", "o",  "p",
    "r", "s", "t", "u", "f", "kh", "ts", "ch", "sh", "shch", "",  "y", "",  "e", "yu", "ya"};

/** Nothing when it is no such letter. */
std::optional<std::string_view> FromCyrillic(tUnit smallLetter) {
  const char32_t letter = CodePointOf(smallLetter);
  if (letter >= U'а' && letter <= U'я') return kCyrillic[letter - U'а'];
  switch (letter) {
    case U'ё':
      return "e";
    case U'є':
      return "ye";
    case U'і':
      return "i";
    case U'ї':
      return "yi";
    default:
      return std::nullopt;
  }
}

/** The character as a field can hold it. */
std::string PlainText(tUnit unit) {
  constexpr std::string_view kReserved = "$*,!\\^~";
  if (unit.page == 0 && unit.code >= ' ' && unit.code <= '~') {
    const char c = static_cast<char>(unit.code);
    return std::string(1, kReserved.find(c) == kReserved.npos ? c : ' ');
  }
  const bool isSmall = LowerCase(unit) == unit;
  const auto inCase = [isSmall](char letter) {
    return isSmall ? static_cast<char>(LowerCase(letter).code) : letter;
  };
  for (char letter = 'A'; letter <= 'Z'; ++letter) {
    if (CollationWeight(letter, true) == CollationWeight(unit, true)) return {inCase(letter)};
  }
  std::string latin(FromCyrillic(LowerCase(unit)).value_or(" "));
  if (!isSmall && !latin.empty()) latin[0] = static_cast<char>(UpperCase(latin[0]).code);
  return latin;
}

}  // namespace

tNmeaLine& tNmeaLine::Empty(int fields) {
  text.append(static_cast<std::size_t>(fields), ',');
  return *this;
}

tNmeaLine& tNmeaLine::Letter(char v) {
  text += ',';
  text += v;
  return *this;
}

tNmeaLine& tNmeaLine::Text(const tString& v, std::size_t longest) {
  std::string plain;
  for (const tUnit unit : v) plain += PlainText(unit);
  text += ',' + plain.substr(0, longest);
  return *this;
}

tNmeaLine& tNmeaLine::Integer(std::int64_t v) {
  text += ',' + std::to_string(v);
  return *this;
}

tNmeaLine& tNmeaLine::Decimal(double v, int decimals, double most) {
  int scale = 1;
  for (int i = 0; i < decimals; ++i) scale *= 10;
  const std::int64_t scaled = RoundToInt64(std::clamp(v, -most, most) * scale);
  text += scaled < 0 ? ",-" : ",";
  text += std::to_string(std::abs(scaled) / scale);
  if (decimals > 0) text += '.';
  if (decimals > 0) Digits(std::abs(scaled) % scale, decimals);
  return *this;
}

tNmeaLine& tNmeaLine::CutToTenths(double v) {
  const std::int64_t tenths = RoundToInt64(std::trunc(std::min(std::abs(v), 99999.0) * 10));
  text += v < 0 ? ",-" : ",";
  text += std::to_string(tenths / 10) + '.' + std::to_string(tenths % 10);
  return *this;
}

tNmeaLine& tNmeaLine::Bearing(double v) {
  const std::int64_t tenths = RoundToInt64(std::fmod(v, kTwoPi) * kDegreesPerRadian * 10);
  return Decimal(static_cast<double>(tenths < 0 ? tenths + 3600 : tenths) / 10, 1, 360);
}

tNmeaLine& tNmeaLine::Degrees(double v) { return Integer(RoundToInt32(v * kDegreesPerRadian)); }

tNmeaLine& tNmeaLine::Time(const tDateTime& v) {
  text += ',';
  for (const int part : {v.hour, v.minute, v.second}) Digits(part, 2);
  return *this;
}

tNmeaLine& tNmeaLine::Date(const tDateTime& v) {
  text += ',';
  for (const int part : {v.day, v.month, v.year % 100}) Digits(part, 2);
  return *this;
}

tNmeaLine& tNmeaLine::Position(const tLatLon& v) {
  return Coordinate(v.lat, 2, 'N', 'S').Coordinate(v.lon, 3, 'E', 'W');
}

tNmeaLine& tNmeaLine::Coordinate(double angle, int degreeDigits, char positive, char negative) {
  constexpr int kPerMinute = 10000;
  const std::int64_t units = RoundToInt64(angle * kDegreesPerRadian * 60 * kPerMinute);
  const std::int64_t minutes = std::abs(units) / kPerMinute;
  text += ',';
  Digits(minutes / 60, degreeDigits);
  Digits(minutes % 60, 2);
  text += '.';
  Digits(std::abs(units) % kPerMinute, 4);
  return Letter(units < 0 ? negative : positive);
}

void tNmeaLine::Digits(std::int64_t v, int width) {
  const std::string digits = std::to_string(v);
  text.append(static_cast<std::size_t>(std::max(width - static_cast<int>(digits.size()), 0)), '0');
  text += digits;
}
