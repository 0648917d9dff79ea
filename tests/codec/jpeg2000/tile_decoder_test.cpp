#include <gtest/gtest.h>

#include "codec/jpeg2000/jpeg2000_tile_decoder.h"
#include "codec/jpeg2000/pictures.h"

namespace {

constexpr int32_t kPixels = tJpeg2000TileDecoder::kPixels;

bool DecodeTile(const tBytes& file, int32_t stride, std::vector<uint16_t>& pixels) {
  pixels.assign(kPixels + 1000, 0xAAAA);  // more than the tile may touch
  const bool isDone = tJpeg2000TileDecoder::GetInstance()->DecodeTile(
      file.data(), static_cast<int32_t>(file.size()), stride, pixels.data());
  for (std::size_t i = kPixels; i < pixels.size(); ++i) EXPECT_EQ(pixels[i], 0xAAAA);
  return isDone;
}

TEST(Jpeg2000TileDecoder, PacksColoursIntoPixels) {
  // Cut into many parts it needs the most memory, and tile after tile must find all of it again.
  for (const char* options : {"", "-t 16,16 -n 5", "-I -r 8", "-M 4", "-b 4,4"}) {
    const tBytes file = Encode(512, 512, "3,8,u", options);
    const std::vector<int32_t> expected = Decode(file).Values();
    std::vector<uint16_t> pixels;
    ASSERT_TRUE(DecodeTile(file, 512, pixels)) << options;
    for (std::size_t i = 0; i < kPixels; ++i) {
      ASSERT_EQ(pixels[i], (expected[i] >> 3) << 11 | (expected[kPixels + i] >> 2) << 5 |
                               expected[2 * kPixels + i] >> 3);
    }
  }
}

TEST(Jpeg2000TileDecoder, GreyFillsTheRedField) {
  std::vector<uint16_t> pixels;
  const tBytes file = Encode(64, 40, "1,8,u", "");
  ASSERT_TRUE(DecodeTile(file, 100, pixels));
  const std::vector<int32_t> expected = Decode(file).Values();
  EXPECT_EQ(pixels[39 * 100 + 63], (expected.back() & 0xF8) << 8);
  EXPECT_EQ(pixels[64], 0);
}

TEST(Jpeg2000TileDecoder, RefusesWhatDoesNotFit) {
  std::vector<uint16_t> pixels;
  EXPECT_FALSE(DecodeTile(Encode(600, 600, "3,8,u", ""), 600, pixels));
  EXPECT_FALSE(DecodeTile(Encode(101, 40, "3,8,u", ""), 100, pixels));
  EXPECT_FALSE(DecodeTile({}, 512, pixels));
  EXPECT_FALSE(DecodeTile({0xFF, 0x4F, 0xFF, 0x51}, 512, pixels));
  EXPECT_TRUE(DecodeTile(Encode(100, 40, "3,8,u", ""), 100, pixels));
}

TEST(Jpeg2000TileDecoder, TakesATileOfVeryManyPieces) {
  std::vector<uint16_t> pixels;
  EXPECT_TRUE(DecodeTile(Encode(512, 512, "3,8,u", "-b 8,8 -M 4"), 512, pixels));
}

}  // namespace
