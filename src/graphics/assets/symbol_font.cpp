#include "graphics/assets/symbol_font.h"

#include "core/embed.h"

// The number of fonts in 16 bytes, then the fonts; what they point at counts from the beginning.
EMBED_FILE(symbolData, ASSET_DATA);

const tSymbolFont* tSymbolFont::Find(int number) {
  std::span fonts(reinterpret_cast<const tSymbolFont*>(symbolData + 16),
                  *reinterpret_cast<const uint32_t*>(symbolData));
  for (auto& font : fonts) {
    if (font.number == number) return &font;
  }
  return nullptr;
}

std::span<const uint8_t> tSymbolFont::Pixels() const {
  return {symbolData + firstByte, size_t(symbols) * bytesPerSymbol};
}

std::span<const tSymbolFont::tAnchor> tSymbolFont::Anchors() const {
  return {reinterpret_cast<const tAnchor*>(symbolData + firstAnchor), size_t(symbols)};
}
