#include "radar/link/protocol.h"

#include <array>
#include <string_view>

#include "core/little_endian.h"

namespace scanner {
namespace {

constexpr auto kLengths = [] {
  constexpr std::pair<int, std::string_view> kByLength[] = {
      {4, "ABCDEFGIMRSTUWaeimprst\x86\x98\xAB\xC2\xC3\xC5"},
      {5, "\x10VXYxy\xAA"},
      {6, "\xC4"},
      {7, "N\x9C"},
      {10, "\xC0\xC1"},
      {11, "\xC6\xC7"},
  };
  std::array<std::uint8_t, 256> lengths = {};
  for (const auto& [length, commands] : kByLength) {
    for (const char command : commands) lengths[static_cast<std::uint8_t>(command)] = length;
  }
  for (int command = kRange; command <= kAlignment; ++command) lengths[command] = 5;
  return lengths;
}();

}  // namespace

std::size_t MessageLength(std::uint8_t command) { return kLengths[command]; }

std::size_t ImageFrameLength(tBytes header, bool masked) {
  constexpr std::size_t kWidthAt = 8, kHeightAt = 10, kBitsAt = 12;
  constexpr std::size_t kWholeImage = kImageSide * kImageSide / 4, kAround = 24;
  constexpr std::size_t kMaskedFrame = 11350;
  const auto word = [&](std::size_t at) { return LoadLittle<std::uint16_t>(&header[at]); };
  if (word(kWidthAt) != kImageSide || word(kHeightAt) != kImageSide || word(kBitsAt) != 2) return 0;
  if (header[kPackingAt] == kWholePacking) return kWholeImage + kAround;
  if (header[kPackingAt] != kQuadrantPacking) return 0;
  return masked ? kMaskedFrame : kWholeImage / 4 + kAround;
}

}  // namespace scanner
