#include "core/text/number_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <span>

#include "core/geo/rounding.h"
#include "core/text/language.h"

namespace {

/** Digits of the magnitude, with '-' in front of a negative value. */
tString Digits(std::int64_t v) {
  char digits[24];
  const auto [end, error] = std::to_chars(digits, digits + sizeof digits, v);
  return std::string_view(digits, end - digits);
}

constexpr std::int64_t PowerOf10(int n) {
  std::int64_t power = 1;
  while (n-- > 0) power *= 10;
  return power;
}

}  // namespace

tString IntText(std::int64_t v) { return Digits(v); }

tString GroupedText(std::int64_t v) {
  tString text = Digits(v);
  if (DecimalSeparator() == ',') return text;
  const int first = v < 0 ? 1 : 0;
  for (int i = text.Length() - 3; i > first; i -= 3) text.Insert(i, ",");
  return text;
}

tString PaddedIntText(std::int64_t v, int width, tUnit fill) {
  tString text = Digits(v);
  text.InsertRepeated(v < 0 ? 1 : 0, width - text.Length(), fill);
  text.Truncate(width);
  return text;
}

tString DecimalText(double x, int decimals) {
  decimals = std::clamp(decimals, 0, 9);
  double magnitude = std::abs(x);
  for (int i = 0; i < decimals; ++i) magnitude *= 10;
  tString text = Digits(RoundToInt64(magnitude));
  if (decimals > 0) {
    text.InsertRepeated(0, decimals + 1 - text.Length(), '0');
    text.Insert(text.Length() - decimals, tString(tUnit(DecimalSeparator())));
  }
  if (x < 0) text.Insert(0, "-");
  return text;
}

tString LevelText(double x, int decimals) {
  const bool isNothing = std::abs(x) * 2 * static_cast<double>(PowerOf10(decimals)) < 1;
  return DecimalText(isNothing ? 0 : x, decimals);
}

tString FormatIntString(std::int32_t v, int width, tUnit fill) {
  tString text = Digits(v);
  text.PadLeft(width, fill);
  return text;
}

tString FormatDoubleString(double x, int width, int decimals, tUnit fill) {
  tString text = DecimalText(x, decimals);
  text.PadLeft(decimals > 0 ? width + 1 : width, fill);
  return text;
}

tString FormatDoubleFitted(double x, int digits, int decimals) {
  const std::int64_t limit = PowerOf10(std::clamp(digits, 0, 9)) - 1;
  const std::int64_t low = -(limit / 10);
  const auto fits = [&](double scaled) {
    const auto whole = static_cast<std::int64_t>(scaled);
    return whole >= low && whole <= limit;
  };
  x = std::isnan(x) ? 0 : std::clamp(x, static_cast<double>(low), static_cast<double>(limit));
  if (decimals > 0 && !fits(x * 10)) return LevelText(x, 0);
  if (decimals > 1 && !fits(x * 100)) return LevelText(x, 1);
  return LevelText(x, decimals);
}

tString FormatByteSize(std::int64_t size, const tString& megabytes, const tString& kilobytes,
                       const tString& bytes) {
  constexpr std::int64_t kKilobyte = 1024;
  constexpr std::int64_t kMegabyte = kKilobyte * kKilobyte;
  const bool inBytes = size <= kKilobyte;
  const bool inMegabytes = size > kMegabyte;
  const std::int64_t scale = inBytes ? 1 : inMegabytes ? kMegabyte : kKilobyte;
  const double value = static_cast<float>(size) / static_cast<float>(scale);

  tString text;
  if (value >= 100) {
    text = GroupedText(static_cast<std::int64_t>(value + 0.5));
  } else {
    text = DecimalText(value, value >= 10 ? 1 : 2);
    if (value < 10 && text[text.Length() - 1] == '0') text.Truncate(text.Length() - 1);
    if (text[text.Length() - 1] == '0') text.Truncate(text.Length() - 2);
  }
  return text + (inBytes ? bytes : inMegabytes ? megabytes : kilobytes);
}

tString WithDecimalPoint(tString typed) {
  typed.ReplaceUnit(DecimalSeparator(), '.');
  return typed;
}

std::int32_t tString::ToInt() const {
  constexpr int kLongest = 14;
  std::int64_t value = 0;
  bool digits = false;
  for (tUnit unit : std::span(begin(), std::min(Length(), kLongest))) {
    if (unit.page != 0) break;
    if (unit.code >= '0' && unit.code <= '9') {
      value = value * 10 + (unit.code - '0');
      digits = true;
    } else if (unit != ',' && (digits || (unit != ' ' && unit != '+' && unit != '-'))) {
      break;
    }
  }
  if (!IsEmpty() && units.front() == '-') value = -value;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(value, INT32_MIN, INT32_MAX));
}

double tString::ToDouble() const {
  constexpr int kLongest = 25;
  double value = 0;
  double scale = 1;
  bool digits = false;
  bool point = false;
  for (tUnit unit : std::span(begin(), std::min(Length(), kLongest))) {
    if (unit.page != 0) break;
    if (unit.code >= '0' && unit.code <= '9') {
      value = value * 10 + (unit.code - '0');
      if (point) scale *= 10;
      digits = true;
    } else if (unit == '.' && !point) {
      point = true;
    } else if (point || (unit != ',' && (digits || (unit != ' ' && unit != '+' && unit != '-')))) {
      break;
    }
  }
  value /= scale;
  return !IsEmpty() && units.front() == '-' ? -value : value;
}
