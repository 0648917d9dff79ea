#pragma once

#include <cstdint>

/** Of trails that nobody has styled. */
constexpr std::uint8_t DefaultTrailColor() { return 13; }         // of the palette
constexpr std::uint16_t DefaultTrailPattern() { return 0xFFFF; }  // solid

/** How a trail is drawn. */
struct tTrailStyle {
  std::uint16_t pattern = DefaultTrailPattern();  // one bit for each pixel along the line
  std::uint8_t colour = DefaultTrailColor();

  bool operator==(const tTrailStyle&) const = default;

  void Fields(auto& record) { record.UInt16(pattern).UInt8(colour); }
};
