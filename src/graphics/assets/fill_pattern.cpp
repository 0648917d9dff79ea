#include "graphics/assets/fill_pattern.h"

#include "core/embed.h"

// The number of patterns in 16 bytes, then the patterns; their bits count from the beginning.
EMBED_FILE(fillData, ASSET_DATA);

const tFillPattern* tFillPattern::Find(int number) {
  std::span patterns(reinterpret_cast<const tFillPattern*>(fillData + 16),
                     *reinterpret_cast<const uint32_t*>(fillData));
  for (auto& pattern : patterns) {
    if (pattern.number == number) return &pattern;
  }
  return nullptr;
}

std::span<const uint8_t> tFillPattern::Bits() const {
  return {fillData + firstByte, size_t(variants) * bytesPerVariant};
}
