#include "nav/nmea0183/fields.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "core/geo/rounding.h"

namespace {

/** "4916.45" and its hemisphere. The minutes have two digits before the point; some instruments
 *  leave out the zeros that the degrees begin with. */
std::optional<double> Coordinate(std::string_view angle, std::string_view hemisphere,
                                 double highest, char positive, char negative) {
  const std::size_t whole = std::min(angle.find('.'), angle.size());
  const std::size_t digits = whole - std::min<std::size_t>(whole, 2);  // of the degrees
  const auto degrees = digits > 0 ? tNmeaFields::DigitsIn(angle.substr(0, digits)) : 0;
  const auto minutes = tNmeaFields::NumberIn(angle.substr(digits));
  if (hemisphere.size() != 1) return std::nullopt;
  if (!degrees || !minutes || *minutes < 0 || *minutes > 60) return std::nullopt;
  const double value = *degrees + *minutes / 60;
  if (value > highest || (hemisphere[0] != positive && hemisphere[0] != negative)) {
    return std::nullopt;
  }
  return (hemisphere[0] == negative ? -value : value) * kRadiansPerDegree;
}

}  // namespace

tNmeaFields::tNmeaFields(std::string_view sentence)
    : rest(sentence.substr(0, sentence.find_first_of("*\r"))) {
  hasMore = true;
  Next();
}

std::string_view tNmeaFields::Next() {
  if (!hasMore) return {};
  const auto comma = rest.find(',');
  const auto field = rest.substr(0, comma);
  hasMore = comma != rest.npos;
  if (hasMore) rest.remove_prefix(comma + 1);
  return field;
}

int tNmeaFields::Left() const {
  return hasMore ? static_cast<int>(std::ranges::count(rest, ',')) + 1 : 0;
}

tNmeaFields& tNmeaFields::Skip(int n) {
  while (n-- > 0) Next();
  return *this;
}

tNmeaFields& tNmeaFields::Text(std::string& v) {
  if (const auto field = Next(); !field.empty()) v = field;
  return *this;
}

tNmeaFields& tNmeaFields::Is(char letter, bool& v) {
  if (const auto field = Next(); !field.empty()) v = field[0] == letter;
  return *this;
}

tNmeaFields& tNmeaFields::Degrees(double& v) {
  if (const auto degrees = NumberIn(Next())) v = *degrees * kRadiansPerDegree;
  return *this;
}

tNmeaFields& tNmeaFields::Time(tDateTime& v) {
  TimeIn(Next(), v);
  return *this;
}

bool tNmeaFields::TimeIn(std::string_view text, tDateTime& v) {
  if (text.size() < 6) return false;
  const auto hour = DigitsIn(text.substr(0, 2));
  const auto minute = DigitsIn(text.substr(2, 2));
  const auto second = NumberIn(text.substr(4));
  if (!hour || *hour > 23 || !minute || *minute > 59) return false;
  if (!second || *second < 0 || *second > 60) return false;
  v.hour = *hour;
  v.minute = *minute;
  v.second = RoundToInt32(*second);
  return true;
}

tNmeaFields& tNmeaFields::Date(tDateTime& v) {
  const auto field = Next();
  if (field.size() != 6) return *this;
  const auto day = DigitsIn(field.substr(0, 2));
  const auto month = DigitsIn(field.substr(2, 2));
  const auto year = DigitsIn(field.substr(4, 2));
  if (!day || !month || !year || *month < 1 || *month > 12) return *this;
  if (*day < 1 || *day > DaysInMonth(*month, 2000 + *year)) return *this;
  v.day = *day;
  v.month = *month;
  v.year = 2000 + *year;
  return *this;
}

tNmeaFields& tNmeaFields::Position(std::optional<tLatLon>& v) {
  const auto latitude = Next(), northSouth = Next(), longitude = Next(), eastWest = Next();
  const auto lat = Coordinate(latitude, northSouth, 90, 'N', 'S');
  const auto lon = Coordinate(longitude, eastWest, 180, 'E', 'W');
  if (lat && lon && (*lat != 0 || *lon != 0)) v = tLatLon(*lat, *lon);
  return *this;
}

std::optional<double> tNmeaFields::NumberIn(std::string_view text) {
  // Longer ones overrun the smaller types, and nothing on a boat is that large.
  constexpr double kLimit = 1e15;
  if (text.starts_with('+')) text.remove_prefix(1);
  double number = 0;
  const auto [end, error] =
      std::from_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed);
  if (error != std::errc() || !(std::abs(number) < kLimit)) return std::nullopt;
  return number;
}

std::optional<int> tNmeaFields::DigitsIn(std::string_view text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isWhole = error == std::errc() && end == text.data() + text.size();
  if (!isWhole || text.front() == '-') return std::nullopt;
  return number;
}
