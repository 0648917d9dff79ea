#include <gtest/gtest.h>

#include "graphics/assets/fill_pattern.h"

TEST(FillPattern, PicturesHaveTheSizesOfTheCharts) {
  struct {
    int number, width, height, variants, bytes;
  } const patterns[] = {{1, 16, 16, 9, 32}, {2, 16, 20, 1, 40}, {3, 105, 105, 12, 1470}};
  for (auto& made : patterns) {
    auto pattern = tFillPattern::Find(made.number);
    ASSERT_TRUE(pattern) << made.number;
    EXPECT_EQ(pattern->width, made.width);
    EXPECT_EQ(pattern->height, made.height);
    EXPECT_EQ(pattern->variants, made.variants);
    EXPECT_EQ(pattern->bytesPerVariant, made.bytes);
  }
  EXPECT_FALSE(tFillPattern::Find(0));
}

// The fourth texture has two dots of two pixels: at 3, 3 and at 11, 11.
TEST(FillPattern, TheLeftPixelIsTheLowestBit) {
  auto rows = tFillPattern::Find(1)->Bits().subspan(3 * 32);
  EXPECT_EQ(rows[3 * 2], 0x18);
  EXPECT_EQ(rows[11 * 2 + 1], 0x18);
  EXPECT_EQ(rows[0], 0);
}
