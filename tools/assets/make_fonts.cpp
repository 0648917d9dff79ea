// make_fonts FONTS.TSV PAGE1.TSV OUT: draws the letters of all fonts, as font_face.h lays them out.
#include <algorithm>
#include <array>
#include <cstring>
#include <memory>

#include "graphics/assets/font_face.h"
#include "typefaces.h"

using tCodePoints = std::array<std::array<char32_t, 256>, 2>;

/** What each code of the two glyph pages shows; 0 for nothing. */
static tCodePoints ReadPages(const std::string& page1File) {
  tCodePoints pages{};
  for (int code = 0x20; code < 0x100; ++code) {
    if (code < 0x7F || code >= 0xA0) pages[0][code] = code;
  }
  pages[0][0x80] = U'✓';
  for (auto& row : ReadTable(page1File, 3)) {
    pages[1].at(std::stoul(row[0], nullptr, 16)) = std::stoul(row[1], nullptr, 16);
  }
  return pages;
}

/** Draws letters and appends their ink to the data that follows the fonts. */
class tFontMaker {
 public:
  tFontMaker() { data.resize(sizeof(tFontFace) * tFontFace::kFonts); }

  void Draw(int font, const std::string& typeface, int pixels, int height,
            const tCodePoints& pages) {
    auto face = typefaces.At(typeface, 0, pixels);
    auto made = std::make_unique<tFontFace>();
    Measure(face, height, *made);
    for (int page = 0; page < 2; ++page) {
      for (int code = 0; code < 256; ++code) {
        auto shown = pages[page][code];
        auto& glyph = made->glyphs[page][code];
        if (page == 1 && shown == pages[0][code])
          glyph = made->glyphs[0][code];
        else if (shown)
          glyph = DrawGlyph(Holder(typeface, pixels, shown), shown, made->ascent);
      }
    }
    std::memcpy(&data.at((font - 1) * sizeof(tFontFace)), made.get(), sizeof(tFontFace));
  }

  std::vector<uint8_t> data;

 private:
  /** The typeface, or for a sign that it lacks one that has it. */
  FT_Face Holder(const std::string& typeface, int pixels, char32_t shown) {
    auto face = typefaces.At(typeface, 0, pixels);
    if (FT_Get_Char_Index(face, shown)) return face;
    face = typefaces.At("DejaVuSans-Bold", 0, pixels);
    if (!FT_Get_Char_Index(face, shown))
      Fail("no typeface has the code point " + std::to_string(shown));
    return face;
  }

  static FT_GlyphSlot Load(FT_Face face, char32_t shown) {
    if (FT_Load_Char(face, shown, FT_LOAD_RENDER)) Fail("a letter can't be drawn");
    return face->glyph;
  }

  /** The tails of small letters have room in every line; a high accent may rise above it. */
  static void Measure(FT_Face face, int height, tFontFace& font) {
    auto tail = Load(face, 'g');
    font.descent = int(tail->bitmap.rows) - tail->bitmap_top;
    font.ascent = height - font.descent;
    font.capHeight = Load(face, 'H')->bitmap_top;
  }

  tGlyph DrawGlyph(FT_Face face, char32_t shown, int ascent) {
    auto slot = Load(face, shown);
    auto& bitmap = slot->bitmap;
    tGlyph glyph{};
    glyph.left = slot->bitmap_left;
    glyph.top = ascent - slot->bitmap_top;
    glyph.width = bitmap.width;
    glyph.height = bitmap.rows;
    glyph.advance = (slot->advance.x + 32) / 64;
    glyph.ink = data.size();
    auto ink = [&](int x, int y) {
      bool inside = x >= 0 && y >= 0 && x < glyph.width && y < glyph.height;
      return inside ? (bitmap.buffer[y * bitmap.pitch + x] * tGlyph::kFullInk + 127) / 255 : 0;
    };
    for (int y = 0; y < glyph.height; ++y) {
      for (int x = 0; x < glyph.width; ++x) data.push_back(ink(x, y));
    }
    if (glyph.width == 0) return glyph;
    for (int y = -1; y <= glyph.height; ++y) {
      for (int x = -1; x <= glyph.width; ++x) {
        int most = 0;
        for (int i = 0; i < 9; ++i) most = std::max(most, ink(x + i % 3 - 1, y + i / 3 - 1));
        data.push_back(most);
      }
    }
    return glyph;
  }

  tTypefaces typefaces;
};

int main(int count, char** words) {
  if (count != 4) Fail("usage: make_fonts FONTS.TSV PAGE1.TSV OUT");
  auto pages = ReadPages(words[2]);
  tFontMaker maker;
  int drawn = 0;
  for (auto& row : ReadTable(words[1], 5)) {
    maker.Draw(std::stoi(row[0]), row[1], std::stoi(row[2]), std::stoi(row[3]), pages);
    ++drawn;
  }
  if (drawn != tFontFace::kFonts) Fail("the table must have all fonts");
  WriteFile(words[3], maker.data);
}
