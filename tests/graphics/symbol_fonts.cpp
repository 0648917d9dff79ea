#include <gtest/gtest.h>

#include <algorithm>

#include "graphics/assets/symbol_font.h"

TEST(SymbolFont, SymbolsStandOnTheirPlace) {
  struct {
    int font, first, last, x, y;
  } const places[] = {
      {20, 1, 16, 5, 11},     {20, 17, 17, 7, 13},    {20, 18, 18, 4, 14},
      {20, 19, 22, 5, 23},    {20, 23, 23, 7, 13},    {20, 24, 30, 9, 19},
      {20, 31, 36, 10, 17},   {20, 37, 53, 7, 14},    {20, 54, 59, 7, 12},
      {20, 60, 76, 7, 14},    {20, 77, 93, 7, 12},    {20, 94, 110, 8, 17},
      {20, 111, 127, 5, 11},  {20, 128, 140, 9, 18},  {20, 141, 150, 3, 16},
      {20, 151, 151, 7, 21},  {20, 152, 152, 8, 19},  {20, 153, 153, 5, 13},
      {20, 154, 154, 7, 12},  {20, 155, 155, 6, 13},  {20, 156, 156, 14, 26},
      {20, 157, 157, 16, 17}, {20, 158, 158, 16, 18}, {20, 159, 159, 8, 20},
      {20, 160, 160, 15, 14}, {20, 161, 161, 12, 16}, {20, 162, 162, 2, 20},
      {20, 163, 164, 5, 6},   {20, 165, 168, 5, 1},   {20, 169, 169, 3, 6},
      {20, 170, 170, 3, 1},   {20, 171, 171, 4, 3},   {20, 172, 172, 5, 5},
      {20, 173, 175, 4, 3},   {20, 176, 177, 5, 6},   {20, 178, 178, 3, 6},
      {22, 10, 10, 3, 30},    {22, 17, 17, 4, 28},    {24, 0, 0, 5, 11},
      {24, 1, 4, 2, 16},      {24, 5, 8, 4, 13},      {24, 9, 9, 8, 12},
      {24, 10, 13, 5, 13},    {27, 1, 16, 5, 2},      {27, 17, 17, 6, 2},
      {27, 18, 18, 4, 4},     {27, 19, 19, 6, 2},     {27, 20, 26, 7, 8},
      {27, 27, 32, 7, 6},     {27, 33, 49, 5, 5},     {27, 50, 55, 5, 3},
      {27, 56, 72, 5, 5},     {27, 73, 89, 7, 2},     {27, 90, 106, 6, 7},
      {27, 107, 123, 5, 2},   {27, 124, 136, 7, 7},   {27, 137, 137, 6, 8},
      {27, 138, 138, 12, 7},  {27, 139, 139, 10, 2},  {27, 140, 141, 4, -11},
      {27, 142, 145, 4, -9},  {27, 146, 146, 3, -11}, {27, 147, 147, 3, -8},
      {27, 148, 148, 3, -9},  {27, 149, 149, 4, -9},  {27, 150, 150, 3, -9},
      {27, 151, 154, 4, -9},  {27, 155, 155, 4, -11},
  };
  for (auto& place : places) {
    auto anchors = tSymbolFont::Find(place.font)->Anchors();
    for (int code = place.first; code <= place.last; ++code) {
      EXPECT_EQ(anchors[code].x, place.x) << place.font << " " << code;
      EXPECT_EQ(anchors[code].y, place.y) << place.font << " " << code;
    }
  }
}

TEST(SymbolFont, EverySymbolHasItsCellAndInk) {
  struct {
    int font, width, height, bytesPerSymbol, first, last;
  } const fonts[] = {{20, 32, 28, 448, 1, 178}, {22, 29, 33, 528, 0, 51}, {23, 14, 12, 96, 0, 11},
                     {24, 18, 18, 216, 0, 13},  {25, 28, 21, 336, 0, 12}, {26, 30, 29, 464, 0, 25},
                     {27, 24, 15, 180, 1, 155}};
  for (auto& made : fonts) {
    auto font = tSymbolFont::Find(made.font);
    ASSERT_TRUE(font) << made.font;
    EXPECT_EQ(font->width, made.width);
    EXPECT_EQ(font->height, made.height);
    ASSERT_EQ(font->bytesPerSymbol, made.bytesPerSymbol);
    ASSERT_EQ(font->symbols, made.last + 1);
    for (int code = made.first; code <= made.last; ++code) {
      auto cell = font->Pixels().subspan(code * font->bytesPerSymbol, font->bytesPerSymbol);
      EXPECT_TRUE(std::ranges::any_of(cell, [](int pair) { return pair != 0x77; }))
          << made.font << " " << code;
    }
  }
  EXPECT_FALSE(tSymbolFont::Find(21));
}

// A north cardinal can buoy: black over yellow, whatever the shape's outline.
TEST(SymbolFont, PaintsRunFromTheTopDown) {
  auto font = tSymbolFont::Find(20);
  auto colour = [&](int x, int y) {
    int pair = font->Pixels()[46 * font->bytesPerSymbol + y * font->bytesPerRow + x / 2];
    return x % 2 ? pair & 15 : pair >> 4;
  };
  EXPECT_EQ(colour(7, 25), tSymbolFont::kBlackPaint);
  EXPECT_EQ(colour(7, 17), 11);
  EXPECT_EQ(colour(0, 25), tSymbolFont::kClear);
}
