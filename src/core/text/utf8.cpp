#include "core/text/utf8.h"

#include <bit>
#include <cstdint>

char32_t TakeCodePoint(std::string_view& utf8) {
  const auto first = static_cast<std::uint8_t>(utf8.front());
  utf8.remove_prefix(1);
  const int length = std::countl_one(first);  // 0 for ASCII, else the bytes of the sequence
  if (length < 2 || length > 4 || static_cast<int>(utf8.size()) < length - 1) return first;
  char32_t codePoint = first & (0x7F >> length);
  for (int i = 0; i < length - 1; ++i) {
    const auto next = static_cast<std::uint8_t>(utf8[i]);
    if ((next & 0xC0) != 0x80) return first;
    codePoint = codePoint << 6 | (next & 0x3F);
  }
  utf8.remove_prefix(length - 1);
  return codePoint;
}

void AppendCodePoint(std::string& utf8, char32_t codePoint) {
  if (codePoint < 0x80) {
    utf8 += static_cast<char>(codePoint);
    return;
  }
  const int following = codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
  utf8 += static_cast<char>((0xFF00 >> (following + 1) & 0xFF) | codePoint >> 6 * following);
  for (int i = following - 1; i >= 0; --i) {
    utf8 += static_cast<char>(0x80 | (codePoint >> 6 * i & 0x3F));
  }
}
