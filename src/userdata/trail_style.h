#pragma once

#include <cstdint>

/** How a trail is drawn. */
struct tTrailStyle {
  static constexpr std::uint16_t kSolid = 0xFFFF;

  std::uint16_t pattern = kSolid;  // one bit for each pixel along the line
  std::uint8_t colour = 13;        // of the palette

  bool operator==(const tTrailStyle&) const = default;

  void Fields(auto& record) { record.UInt16(pattern).UInt8(colour); }
};
