#include <gtest/gtest.h>

#include <algorithm>
#include <string_view>

#include "graphics/assets/chart_face.h"

static std::span<const uint8_t> Glyph(const tChartFace& face, int code) {
  auto all = face.Glyphs();
  auto at = all.subspan(4 * (code - face.first), 4);
  return all.subspan(at[0] | at[1] << 8 | at[2] << 16 | at[3] << 24, face.glyphBytes);
}

static bool HasInk(std::span<const uint8_t> rows) {
  return std::ranges::any_of(rows, [](int pair) { return pair != 0; });
}

TEST(ChartFace, CellsHaveTheSizesOfTheCharts) {
  struct {
    const char* name;
    int width, height, rowBytes, glyphBytes, first, last, descent;
  } const faces[] = {{"Thalassor06x09", 6, 9, 4, 37, 0, 255, 2},
                     {"Thalassor06x11", 6, 11, 4, 45, 0, 255, 2},
                     {"Thalassor07x13", 7, 13, 4, 53, 0, 255, 3},
                     {"Thalassor09x15", 9, 15, 8, 121, 0, 255, 3},
                     {"Thalassor11x18", 11, 18, 8, 145, 0, 255, 4},
                     {"Thalassor18x31", 18, 31, 12, 373, 0, 255, 7},
                     {"Thalassor19x25", 19, 25, 12, 301, 32, 127, 5},
                     {"Thalassor25x38", 25, 38, 16, 609, 0, 255, 8},
                     {"Thalassor36x45", 36, 45, 20, 901, 32, 127, 13}};
  for (int slot = 0; slot < tChartFace::kFaces; ++slot) {
    auto& face = tChartFace::Of(slot);
    auto& made = faces[slot];
    EXPECT_STREQ(face.name, made.name);
    EXPECT_EQ(face.width, made.width) << slot;
    EXPECT_EQ(face.height, made.height) << slot;
    EXPECT_EQ(face.rowBytes, made.rowBytes) << slot;
    EXPECT_EQ(face.glyphBytes, made.glyphBytes) << slot;
    EXPECT_EQ(face.first, made.first) << slot;
    EXPECT_EQ(face.last, made.last) << slot;
    EXPECT_EQ(face.descent, made.descent) << slot;
    for (char code : std::string_view("0123456789+-.:")) {
      EXPECT_TRUE(HasInk(Glyph(face, code).subspan(1))) << slot << code;
    }
  }
}

TEST(ChartFace, TailsReachBelowTheCapitals) {
  auto& face = tChartFace::Of(1);
  auto below = [&](char code) {
    return HasInk(Glyph(face, code).subspan(1, face.descent * face.rowBytes));
  };
  EXPECT_TRUE(below('g'));
  EXPECT_FALSE(below('A'));
}

TEST(ChartFace, FacesOfDigitsLeaveLettersBlank) {
  auto letter = Glyph(tChartFace::Of(6), 'A');
  EXPECT_EQ(letter[0], 19);
  EXPECT_FALSE(HasInk(letter.subspan(1)));
}
