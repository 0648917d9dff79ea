#include "map/chart_engine/util/texts.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace chart {

std::string FormatNumber(double value, int decimals, int width, char pad) {
  char digits[320];  // the largest double has 309
  const double scaled = std::round(std::abs(value) * std::pow(10, decimals));
  std::string text(
      digits, std::to_chars(digits, std::end(digits), scaled, std::chars_format::fixed, 0).ptr);
  const auto fill = [&](int length, char with) {
    text.insert(0, std::max(0, length - static_cast<int>(text.size())), with);
  };
  fill(decimals + 1, '0');
  if (decimals > 0) text.insert(text.size() - decimals, 1, '.');
  if (value < 0) text.insert(0, 1, '-');
  fill(width, pad);
  return text;
}

int32_t ParseStrictInt(std::string_view text) {
  const bool negative = text.starts_with('-');
  text.remove_prefix(negative);
  text.remove_prefix(text.starts_with('+'));
  uint32_t value = 0;
  for (const char digit : text) {
    if (digit < '0' || digit > '9') return 0;
    value = value * 10 + (digit - '0');
  }
  return static_cast<int32_t>(negative ? 0 - value : value);
}

bool StartsNoCase(std::string_view text, std::string_view start) {
  return EqualsNoCase(text.substr(0, start.size()), start);
}

bool EqualsNoCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

}  // namespace chart
