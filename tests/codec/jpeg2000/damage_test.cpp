#include <gtest/gtest.h>

#include <algorithm>

#include "codec/jpeg2000/bit_reader.h"
#include "codec/jpeg2000/pictures.h"

namespace {

/** Where the contents of a marker segment begin, from its length on. */
std::size_t Segment(const tBytes& file, uint8_t marker) {
  const uint8_t bytes[] = {0xFF, marker};
  return static_cast<std::size_t>(std::search(file.begin(), file.end(), bytes, bytes + 2) -
                                  file.begin()) +
         2;
}

constexpr uint8_t kSize = 0x51, kStyle = 0x52, kSteps = 0x5C, kTilePart = 0x90;

TEST(Jpeg2000Damage, NamesWhatIsWrongWithAHeader) {
  const tBytes file = Encode(60, 40, "1,8,u", "-n 3");
  const struct {
    const char* what;
    uint8_t segment;
    std::size_t offset;
    tBytes bytes;
    int32_t result;
  } cases[] = {
      {"no width", kSize, 4, {0, 0, 0, 0}, kJ2kBadSegment},
      {"tiles without width", kSize, 20, {0, 0, 0, 0}, kJ2kBadSegment},
      {"tiles without height", kSize, 24, {0, 0, 0, 0}, kJ2kBadSegment},
      {"more tiles than numbers",
       kSize,
       4,
       {0, 0, 1, 44, 0, 0, 1, 44, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1},
       kJ2kBadSegment},
      {"a picture that never ends",
       kSize,
       4,
       {0x7F, 0, 0, 0, 0x7F, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x7F, 0, 0, 0, 0x7F, 0, 0, 0},
       kJ2kUnsupported},
      {"starts outside the first tile",
       kSize,
       12,
       {0, 0, 0, 59, 0, 0, 0, 0, 0, 0, 0, 10},
       kJ2kBadOrigin},
      {"no components", kSize, 36, {0, 0}, kJ2kBadComponentCount},
      {"components without columns", kSize, 39, {0}, kJ2kBadSegment},
      {"more levels than there are", kStyle, 7, {33}, kJ2kBadSegment},
      {"code-blocks too wide", kStyle, 8, {255}, kJ2kBadSegment},
      {"code-blocks too large", kStyle, 8, {6, 6}, kJ2kBadSegment},
      {"code-blocks for high throughput", kStyle, 10, {0x40}, kJ2kUnsupported},
      {"unknown progression", kStyle, 3, {5}, kJ2kBadSegment},
      {"steps without a style", kSteps, 2, {3}, kJ2kBadSegment},
      {"more steps than bands", kSteps, 0, {1, 0}, kJ2kBadSegment},
      {"a tile-part of another tile", kTilePart, 2, {0, 1}, kJ2kDataEnded},
      {"a tile-part that ends in its own header", kTilePart, 4, {0, 0, 0, 1}, kJ2kDataEnded},
      {"a tile-part without packets", kTilePart, 4, {0, 0, 0, 14}, kJ2kDataEnded},
  };
  for (const auto& c : cases) {
    tBytes damaged = file;
    std::copy(c.bytes.begin(), c.bytes.end(),
              damaged.begin() + static_cast<std::ptrdiff_t>(Segment(file, c.segment) + c.offset));
    EXPECT_EQ(Decode(damaged).result, c.result) << c.what;
  }
}

TEST(Jpeg2000Damage, TellsThatAFileWasCut) {
  for (const char* options : {"-n 3", "-t 40,40", "-I -M 5"}) {
    const tBytes file = Encode(60, 50, "3,8,u", options);
    for (std::size_t length = 0; length + 2 < file.size(); length += 1 + length / 40) {
      const tDecoded decoded =
          Decode(tBytes(file.begin(), file.begin() + static_cast<std::ptrdiff_t>(length)));
      ASSERT_NE(decoded.result, kJ2kOk) << length << " of " << file.size();
    }
  }
}

TEST(Jpeg2000Damage, ShowsWhatCameBeforeTheDamage) {
  const tBytes file = Encode(300, 200, "3,8,u", "-r 40,20,10,5,1");
  const std::vector<int32_t> whole = Decode(file).Values();
  double lastError = 20;  // of 255 levels
  for (const double part : {0.1, 0.3, 0.6}) {
    const auto end = static_cast<std::ptrdiff_t>(part * static_cast<double>(file.size()));
    const tDecoded cut = Decode(tBytes(file.begin(), file.begin() + end));
    EXPECT_EQ(cut.result, kJ2kDataEnded);
    EXPECT_TRUE(cut.IsWhole());
    const std::vector<int32_t> values = cut.Values();
    double error = 0;
    for (std::size_t i = 0; i < whole.size(); ++i) error += std::abs(values[i] - whole[i]);
    error /= static_cast<double>(whole.size());
    EXPECT_LT(error, lastError) << part;
    lastError = error;
  }
}

TEST(Jpeg2000Damage, FindsTilesThatAreNotWhereTheHeaderSays) {
  tBytes file = Encode(128, 128, "1,8,u", "-t 64,64 -TLM");
  // Of the four tile-parts in the main header's list, the last two change places.
  const std::size_t list = Segment(file, 0x55) + 4;
  const int sizes = file[list - 1];
  const std::ptrdiff_t entry = (sizes >> 4 & 3) + (sizes >> 6 & 1 ? 4 : 2);
  const auto third = file.begin() + static_cast<std::ptrdiff_t>(list) + 2 * entry;
  std::rotate(third, third + entry, third + 2 * entry);

  tOpened decoder(file);
  EXPECT_EQ(J2kDecodeRegion(decoder, 0, 64, 0, 64), kJ2kOk);
  std::vector<int32_t> last;
  J2kSetParameter(decoder, kJ2kRowArgument, static_cast<void*>(&last));
  J2kSetParameter(
      decoder, kJ2kRowFunction,
      +[](const void* samples, int32_t, int32_t, int32_t, int32_t count, void* to) {
        const auto* from = static_cast<const uint8_t*>(samples);
        auto& values = *static_cast<std::vector<int32_t>*>(to);
        values.insert(values.end(), from, from + count);
        return 0;
      });
  EXPECT_EQ(J2kDecodeRegion(decoder, 64, 128, 64, 128), kJ2kOk);
  EXPECT_EQ(last, Decode(file, {}, {64, 128, 64, 128}).Values());
}

/** A segment whole, with its marker. */
tBytes Copy(const tBytes& file, uint8_t marker) {
  const auto length = file.begin() + Segment(file, marker);
  return {length - 2, length + (length[0] << 8 | length[1])};
}

tBytes Made(uint8_t marker, tBytes contents) {
  const std::size_t length = contents.size() + 2;
  contents.insert(contents.begin(), {0xFF, marker, uint8_t(length >> 8), uint8_t(length)});
  return contents;
}

tBytes WithInMainHeader(tBytes file, const tBytes& segment) {
  file.insert(file.begin() + Segment(file, kTilePart) - 2, segment.begin(), segment.end());
  return file;
}

TEST(Jpeg2000Damage, SurplusPassesAndAbsentLayersAreNone) {
  const tBytes file = Encode(120, 80, "3,8,u", "");
  tBytes surplus = file, absent = file;
  surplus[Segment(file, kSteps) + 3] -= 8;  // a plane less in the first band
  EXPECT_EQ(Decode(surplus).result, kJ2kOk);
  EXPECT_EQ(Decode(surplus).Values(), Expected(surplus));
  absent[Segment(file, kStyle) + 5] = 2;  // layers
  EXPECT_EQ(Decode(absent).result, kJ2kOk);
  EXPECT_EQ(Decode(absent).Values(), Decode(file).Values());
}

TEST(Jpeg2000Damage, ThousandsOfProgressionsAreRefused) {
  tBytes changes;
  for (int i = 0; i < 9000; ++i) changes.insert(changes.end(), {0, 0, 0, 1, 1, 3, 2});
  const tBytes file = Encode(64, 64, "3,8,u", "-n 1 -c [8,8]");
  EXPECT_EQ(Decode(WithInMainHeader(file, Made(0x5F, changes))).result, kJ2kInconsistent);
}

TEST(Jpeg2000Damage, AComponentOrATilePutsAWrongMainHeaderRight) {
  const tBytes file = Encode(120, 80, "1,8,u", "-b 16,16");
  const tBytes style = Copy(file, kStyle), steps = Copy(file, kSteps);
  tBytes wrong = file;
  wrong[Segment(file, kStyle) + 8] += 1;   // wider code-blocks
  wrong[Segment(file, kSteps) + 4] += 16;  // two more planes in a band
  const auto pixels = Decode(file).Values();
  ASSERT_NE(Decode(wrong).Values(), pixels);

  tBytes ownStyle = {0, 0}, ownSteps = {0};
  ownStyle.insert(ownStyle.end(), style.begin() + 9, style.end());
  ownSteps.insert(ownSteps.end(), steps.begin() + 4, steps.end());
  EXPECT_EQ(
      Decode(WithInMainHeader(WithInMainHeader(wrong, Made(0x53, ownStyle)), Made(0x5D, ownSteps)))
          .Values(),
      pixels);

  const std::size_t part = Segment(wrong, kTilePart);
  std::fill_n(wrong.begin() + part + 4, 4, 0);  // it reaches to the end, however long
  for (const tBytes& own : {steps, style})
    wrong.insert(wrong.begin() + part + 10, own.begin(), own.end());
  EXPECT_EQ(Decode(wrong).Values(), pixels);
}

TEST(Jpeg2000Damage, AHeaderThatEndsInAllOnesHasOneByteMore) {
  const uint8_t bytes[] = {0xFF, 0x00, 0x80};
  tJ2kBitReader header(bytes);
  header.Bits(8);
  header.Align();
  EXPECT_EQ(header.Position(), 2u);
}

}  // namespace
