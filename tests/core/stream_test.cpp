#include <gmock/gmock.h>

#include "core/memory_stream.h"
#include "core/text/string.h"

namespace {

using testing::ElementsAre;

tMemoryStream Holding(std::initializer_list<std::uint8_t> bytes) {
  return tMemoryStream(tByteArray(bytes));
}

TEST(Stream, WritesTheNamedWidthLowestByteFirst) {
  tMemoryStream stream;
  stream.WriteInt16(-2).WriteInt32(1).WriteBool(true);
  EXPECT_THAT(stream.Bytes(), ElementsAre(0xFE, 0xFF, 1, 0, 0, 0, 1));
  int narrow = 0;
  double left = 0.5;
  stream.ReadInt16(narrow);
  EXPECT_EQ(narrow, -2);
  stream.ReadDouble(left);
  EXPECT_TRUE(stream.Underflow());
  EXPECT_EQ(left, 0.5);
}

TEST(Stream, KeepsWhatWasWrittenWhenFull) {
  tMemoryStream stream;
  for (int i = 0; i < 4093; ++i) stream.WriteUInt8(i);
  EXPECT_FALSE(stream.Overflow());
  stream.WriteDouble(1).WriteUInt8(9);
  EXPECT_TRUE(stream.Overflow());
  ASSERT_EQ(stream.Bytes().size(), 4093u);
  EXPECT_EQ(stream.Bytes()[4092], 4092 % 256);
}

TEST(Stream, PackedNumbers) {
  struct {
    std::initializer_list<std::uint8_t> bytes;
    tStream& (tStream::*read)(std::int32_t&);
    std::int32_t value;
  } const cases[] = {
      {{0x07, 0, 0, 0}, &tStream::ReadPackedUInt, 3},
      {{0x02, 0x01, 0, 0}, &tStream::ReadPackedUInt, 64},
      {{0x04, 0x00, 0x01, 0}, &tStream::ReadPackedUInt, 8192},
      {{0xF8, 0xFF, 0xFF, 0xFF}, &tStream::ReadPackedUInt, -1},
      {{0xFF, 0, 0, 0}, &tStream::ReadPackedInt, -1},
      {{0x02, 0x80, 0, 0}, &tStream::ReadPackedInt, -8192},
      {{0x07, 0, 0}, &tStream::ReadPackedInt, 99},  // room for the longest form is asked for
  };
  for (auto& c : cases) {
    tMemoryStream stream = Holding(c.bytes);
    std::int32_t value = 99;
    (stream.*c.read)(value);
    EXPECT_EQ(value, c.value);
  }
  tMemoryStream stream = Holding({0x80, 0x34, 0x12, 0xFE, 0xFE, 0, 0});
  std::int16_t a = 0, b = 0;
  std::uint16_t c = 0;
  stream.ReadPackedInt16Pair(a, b).ReadPackedUInt16(c);
  EXPECT_THAT((std::array<int, 3>{a, b, c}), ElementsAre(0x1234, -2, 254));
}

TEST(Stream, TextsAreCountedAndBounded) {
  tMemoryStream stream;
  const tString name = "Škoda Ø";
  stream.WriteString(name).WriteString(std::string(1030, 'x')).WriteInt32(1025).WriteUInt8(7);
  tString first, second, third = "old";
  std::uint8_t after = 0;
  stream.ReadString(first).ReadString(second).ReadString(third).ReadUInt8(after);
  EXPECT_EQ(first, name);
  EXPECT_EQ(second.Length(), 1024);
  EXPECT_TRUE(third.IsEmpty());
  EXPECT_EQ(after, 7);
}

}  // namespace
