#include <gtest/gtest.h>

#include <string_view>

#include "graphics/assets/font_face.h"

static int Width(const tFontFace& font, std::string_view text) {
  int width = 0;
  for (unsigned char code : text) width += font.Glyph(0, code).advance;
  return width;
}

TEST(FontFace, TextsFitTheirPlacesOnTheScreen) {
  struct {
    int font;
    const char* text;
    int width, height;
  } const places[] = {
      {2, "199", 18, 11},                // number in a tide gauge
      {3, "GroupManager", 90, 14},       // column of the task-load chart
      {4, "nm", 20, 20},                 // unit in the status bar
      {9, "100%", 398, 15},              // progress bar
      {10, "Tracking", 59, 15},          // column of the satellite list
      {11, "Tank Capacity:", 128, 14},   // Fuel Management
      {12, "Position Error:", 137, 19},  // labels of the dialogs
      {12, "IP Addr:", 73, 19},
      {12, "Software:", 109, 19},
      {12, "123456789", 118, 19},
      {12, "mph", 41, 19},
      {12, "to", 22, 19},
      {13, "138", 28, 29},                // satellite below its signal bar
      {13, "Contrast Pot 123", 350, 45},  // screen test
      {14, "N 41\xB0 23.456'", 400, 24},  // Position page
      {19, "Elevation", 57, 13},          // column of the satellite list
      {20, "100%", 44, 16},               // transparency bar
      {21, "1234", 44, 22},               // scale of the steering highway
      {26, "00.0", 299, 75},              // digital depth of the flasher
      {29, "9999 mi", 100, 25},           // distances in lists
      {29, "N 41\xB0 23.456'", 193, 25},  // positions in lists
      {32, "ft", 10, 11},                 // unit in a tide gauge
  };
  for (auto& place : places) {
    auto& font = tFontFace::Of(place.font);
    EXPECT_LE(Width(font, place.text), place.width) << "font " << place.font << ": " << place.text;
    EXPECT_LE(font.Height(), place.height) << "font " << place.font;
  }
}

// A text that is too wide is tried in the next font down, from the menu's or from the largest.
TEST(FontFace, FontsGrowWithTheirNumber) {
  for (int font = 2; font <= 27; ++font) {
    if (font == 18) continue;  // here the family of the numbers begins
    EXPECT_GE(tFontFace::Of(font).Height(), tFontFace::Of(font - 1).Height()) << font;
    EXPECT_GE(Width(tFontFace::Of(font), "Depth 12.5"),
              Width(tFontFace::Of(font - 1), "Depth 12.5"))
        << font;
  }
}

TEST(FontFace, ChangingNumbersStandStill) {
  for (int number = 1; number <= tFontFace::kFonts; ++number) {
    auto& font = tFontFace::Of(number);
    for (char digit = '1'; digit <= '9'; ++digit)
      EXPECT_EQ(font.Glyph(0, digit).advance, font.Glyph(0, '0').advance) << number << digit;
  }
}

TEST(FontFace, EveryLetterOfBothPagesHasInkInItsLine) {
  for (int number = 1; number <= tFontFace::kFonts; ++number) {
    auto& font = tFontFace::Of(number);
    for (int page = 0; page < 2; ++page) {
      for (int code = 0x21; code < 0x100; ++code) {
        if (code == 0x7F || (page == 0 && code >= 0x81 && code <= 0xA0) || code == 0xAD) continue;
        auto& glyph = font.Glyph(page, code);
        EXPECT_GT(glyph.width, 0) << number << " " << page << " " << code;
        EXPECT_LE(glyph.top + glyph.height, font.Height() + font.Height() / 8 + 1)
            << number << " " << code;
        EXPECT_GE(glyph.top, -font.Height() / 8 - 2) << number << " " << code;
      }
    }
  }
}

TEST(FontFace, UnknownFontsAndPagesReadAsTheUsualOnes) {
  EXPECT_EQ(&tFontFace::Of(0), &tFontFace::Of(tFontFace::kMenuFont));
  EXPECT_EQ(&tFontFace::Of(42), &tFontFace::Of(tFontFace::kMenuFont));
  EXPECT_EQ(&tFontFace::Of(1).Glyph(2, 'A'), &tFontFace::Of(1).Glyph(0, 'A'));
}
