#include "graphics/assets/font_face.h"

#include "core/embed.h"

EMBED_FILE(fontData, ASSET_DATA);

const tFontFace& tFontFace::Of(int font) {
  if (font < 1 || font > kFonts) font = kMenuFont;
  return reinterpret_cast<const tFontFace*>(fontData)[font - 1];
}

std::span<const uint8_t> tFontFace::Ink(const tGlyph& glyph) {
  return {fontData + glyph.ink, size_t(glyph.width) * glyph.height};
}

std::span<const uint8_t> tFontFace::Halo(const tGlyph& glyph) {
  if (glyph.width == 0) return {};
  auto ink = Ink(glyph);
  return {ink.data() + ink.size(), (glyph.width + 2u) * (glyph.height + 2u)};
}
