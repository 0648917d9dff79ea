#include "core/text/unit.h"

#include <algorithm>
#include <utility>

#include "core/text/page1.h"

namespace {

constexpr auto kCodesByPoint = [] {
  std::array<std::pair<char16_t, std::uint8_t>, 256> codes{};
  for (int code = 0; code < 256; ++code) codes[code] = {kPage1CodePoints[code], code};
  std::ranges::sort(codes);
  return codes;
}();

}  // namespace

tUnit UnitOf(char32_t codePoint) {
  if (codePoint < 0x100) return {0, static_cast<int>(codePoint)};
  const auto found = std::ranges::lower_bound(kCodesByPoint, codePoint, {},
                                              [](auto& entry) -> char32_t { return entry.first; });
  if (found == kCodesByPoint.end() || found->first != codePoint) return '?';
  return {1, found->second};
}

char32_t CodePointOf(tUnit unit) {
  return unit.page == 0 ? unit.code : kPage1CodePoints[unit.code];
}
