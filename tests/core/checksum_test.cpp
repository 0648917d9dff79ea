#include "core/checksum.h"

#include <gtest/gtest.h>

#include <vector>

TEST(Checksum, PublishedCheckValues) {
  const std::vector<std::uint8_t> digits = {'1', '2', '3', '4', '5', '6', '7', '8', '9'};
  EXPECT_EQ(Crc8(digits), 0xA1);
  EXPECT_EQ(Crc16(digits), 0xBB3D);
  EXPECT_EQ(Crc32(digits), 0xCBF43926);
}

TEST(Checksum, SumsWrapAndSkipAnOddByte) {
  EXPECT_EQ(ByteSum16(std::vector<std::uint8_t>(300, 0xFF)), 0x2AD4);
  EXPECT_EQ(WordSum16(std::vector<std::uint8_t>{0xFF, 0xFF, 9}), -1);
  EXPECT_EQ(WordSum16(std::vector<std::uint8_t>{9}), 0);
}
