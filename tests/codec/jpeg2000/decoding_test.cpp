#include <gtest/gtest.h>

#include "codec/jpeg2000/pictures.h"

namespace {

struct tCase {
  uint32_t width, height;
  const char* format;   // components, depth, sign and subsampling
  const char* options;  // of the encoder
};

/** The largest difference to what the other decoder makes of it, or -1 when the sizes differ. */
int32_t Difference(const std::vector<int32_t>& a, const std::vector<int32_t>& b) {
  if (a.size() != b.size()) return -1;
  int32_t largest = 0;
  for (std::size_t i = 0; i < a.size(); ++i) largest = std::max(largest, std::abs(a[i] - b[i]));
  return largest;
}

void Compare(const tCase& c, int32_t tolerance) {
  SCOPED_TRACE(testing::Message() << c.width << " x " << c.height << " " << c.format << " "
                                  << c.options);
  const tBytes file = Encode(c.width, c.height, c.format, c.options);
  const tDecoded decoded = Decode(file);
  EXPECT_EQ(decoded.result, kJ2kOk);
  EXPECT_TRUE(decoded.IsWhole());
  const int32_t difference = Difference(decoded.Values(), Expected(file));
  EXPECT_GE(difference, 0) << "the sizes differ";
  EXPECT_LE(difference, tolerance);
}

TEST(Jpeg2000, DecodesReversiblePicturesToTheVeryPixels) {
  const tCase cases[] = {
      {1, 1, "1,8,u", "-n 1"},
      {1, 1, "3,8,u", "-n 1 -d 5,3"},
      {1, 37, "1,8,u", "-n 3 -d 3,0"},
      {37, 1, "1,8,u", "-n 3 -d 0,5"},
      {5, 3, "3,8,u", "-n 2"},
      {4000, 9, "1,8,u", "-n 3"},
      {9, 4000, "1,8,u", "-n 3"},
      {100, 75, "1,8,u", ""},
      {100, 75, "2,8,u", "-n 1"},
      {100, 75, "3,8,u", "-n 4"},
      {100, 75, "3,8,u", "-mct 0"},
      {100, 75, "4,8,u", "-mct 0"},
      {131, 97, "3,8,u", "-d 17,9"},
      {131, 97, "1,8,s", ""},
      {131, 97, "1,12,u", ""},
      {131, 97, "1,16,u", ""},
      {131, 97, "3,16,u", ""},
      {131, 97, "1,16,s", "-n 7"},
      {120, 90, "2,8,u@1x1:2x2", "-mct 0"},
      {121, 91, "4,8,u@1x1:2x2:2x1:1x2", "-mct 0 -d 3,5"},
      {200, 150, "3,8,u", "-t 64,48"},
      {200, 150, "3,8,u", "-t 61,47 -d 33,12 -T 20,7"},
      {200, 150, "3,8,u", "-t 64,64 -p RPCL -TP R -TLM -PLT"},
      {200, 150, "3,8,u", "-r 20,5,1 -p LRCP"},
      {200, 150, "3,8,u", "-r 20,5,1 -p RLCP -TP L"},
      {200, 150, "3,8,u", "-r 20,5,1 -p RPCL -c [64,64],[32,32] -SOP -EPH"},
      {200, 150, "3,8,u", "-r 20,5,1 -p PCRL -c [64,32],[64,64] -SOP"},
      {200, 150, "3,8,u", "-r 20,5,1 -p CPRL -c [128,128] -EPH -TP C"},
      {203, 151, "4,8,u@1x1:2x2:1x2:2x1", "-mct 0 -r 9,1 -p PCRL -c [64,64] -t 90,70 -d 11,3"},
      {203, 151, "4,8,u@2x2:1x1:1x2:2x1", "-mct 0 -r 9,1 -p RPCL -c [32,64] -t 90,70 -d 11,3"},
      {203, 151, "4,8,u@1x1:2x2:1x2:2x1", "-mct 0 -p CPRL -c [64,32] -t 90,70 -d 11,3"},
      {200, 150, "3,8,u", "-r 20,5,1 -POC T0=0,0,1,3,3,RLCP/T0=0,0,3,6,3,LRCP"},
      {200, 150, "3,8,u", "-b 4,4"},
      {200, 150, "3,8,u", "-b 16,64"},
      {300, 40, "1,8,u", "-b 64,8"},
      {200, 150, "1,8,u", "-M 1"},
      {200, 150, "3,12,u", "-M 1 -r 10,4,1"},
      {200, 150, "1,8,u", "-M 2"},
      {200, 150, "1,16,u", "-M 4 -r 10,1"},
      {200, 150, "1,16,u", "-M 5 -r 10,1"},
      {200, 150, "1,8,u", "-M 8"},
      {200, 150, "1,8,u", "-M 16"},
      {200, 150, "1,8,u", "-M 32"},
      {200, 150, "3,8,u", "-M 63 -r 10,1"},
      {200, 150, "3,8,u", "-r 30"},
      {200, 150, "3,8,u", "-ROI c=0,U=12"},
  };
  for (const tCase& c : cases) Compare(c, 0);
}

TEST(Jpeg2000, DecodesIrreversiblePicturesWithinOneLevel) {
  const tCase cases[] = {
      {1, 1, "1,8,u", "-I -n 1"},
      {1, 37, "1,8,u", "-I -n 1"},
      {5, 3, "3,8,u", "-I -n 2"},
      {100, 75, "1,8,u", "-I"},
      {131, 97, "3,8,u", "-I -r 20,10 -d 17,9"},
      {131, 97, "3,8,u", "-I -r 100"},
      {131, 97, "1,8,s", "-I -r 8"},
      {200, 150, "3,8,u", "-I -t 64,48 -r 12 -M 1"},
      {200, 150, "1,12,u", "-I -r 8 -GuardBits 1"},
      {200, 150, "4,8,u@1x1:2x2:2x1:1x2", "-I -mct 0 -r 8 -p PCRL -c [64,64]"},
  };
  for (const tCase& c : cases) Compare(c, 1);
}

TEST(Jpeg2000, LeavesOutLevelsToReduce) {
  for (const char* options : {"", "-I", "-t 64,50 -d 7,3", "-p RPCL -r 10,1",
                              "-POC T0=0,0,1,6,3,RLCP/T0=0,0,3,6,3,LRCP -r 20,5,1"}) {
    const tBytes file = Encode(203, 151, "3,8,u", options);
    for (int halvings = 1; halvings <= 4; ++halvings) {
      const tDecoded decoded = Decode(file, {{kJ2kReduction, 1 << halvings}});
      EXPECT_EQ(decoded.result, kJ2kOk);
      EXPECT_TRUE(decoded.IsWhole());
      const int32_t difference =
          Difference(decoded.Values(), Expected(file, "-r " + std::to_string(halvings)));
      EXPECT_GE(difference, 0) << options << " by " << halvings;
      EXPECT_LE(difference, 1) << options << " by " << halvings;
    }
  }
}

/** The same window of a picture that was decoded as a whole. */
std::vector<int32_t> Cut(const tDecoded& whole, tRegion region) {
  std::vector<int32_t> values;
  for (const tDecoded::tChannel& channel : whole.channels) {
    for (uint32_t y = region.y0; y < region.y1; ++y) {
      for (uint32_t x = region.x0; x < region.x1; ++x)
        values.push_back(channel.values[y * channel.width + x]);
    }
  }
  return values;
}

TEST(Jpeg2000, DecodesARegionLikeTheWhole) {
  const tRegion regions[] = {
      {0, 1, 0, 1}, {10, 90, 20, 60}, {100, 203, 75, 151}, {202, 203, 150, 151}, {0, 203, 64, 65}};
  for (const char* options : {"", "-I", "-t 64,50 -d 7,3", "-n 1", "-b 4,4 -c [64,64]"}) {
    const tBytes file = Encode(203, 151, "3,8,u", options);
    const tDecoded whole = Decode(file);
    for (const tRegion& region : regions) {
      const tDecoded part = Decode(file, {}, region);
      EXPECT_EQ(part.result, kJ2kOk);
      EXPECT_TRUE(part.IsWhole());
      EXPECT_EQ(part.Values(), Cut(whole, region))
          << options << " from " << region.x0 << ", " << region.y0;
    }
  }
}

TEST(Jpeg2000, RefusesAnEmptyWindow) {
  EXPECT_EQ(Decode(Encode(20, 20, "1,8,u", "-n 1"), {}, {5, 9, 3, 3}).result, kJ2kEmptyWindow);
}

TEST(Jpeg2000, AveragesWhereLevelsAreMissing) {
  const tBytes file = Encode(5, 3, "1,8,u", "-n 1");
  const std::vector<int32_t> v = Decode(file).Values();
  const std::vector<int32_t> expected = {(v[0] + v[1] + v[5] + v[6]) / 4,
                                         (v[2] + v[3] + v[7] + v[8]) / 4,
                                         (v[4] + v[9]) / 2,
                                         (v[10] + v[11]) / 2,
                                         (v[12] + v[13]) / 2,
                                         v[14]};
  EXPECT_EQ(Decode(file, {{kJ2kReduction, 2}}).Values(), expected);
}

TEST(Jpeg2000, EnlargesByInterpolation) {
  const tBytes file = Encode(7, 4, "1,8,u", "-n 1 -t 7,4");
  const tDecoded plain = Decode(file), large = Decode(file, {{kJ2kEnlargement, 4}});
  EXPECT_TRUE(large.IsWhole());
  ASSERT_EQ(large.channels[0].width, 28u);
  ASSERT_EQ(large.channels[0].height, 16u);
  const auto at = [](const tDecoded& d, uint32_t x, uint32_t y) {
    return d.channels[0].values[y * d.channels[0].width + x];
  };
  EXPECT_EQ(at(large, 8, 4), at(plain, 2, 1));
  EXPECT_EQ(at(large, 10, 4), at(plain, 2, 1) + (at(plain, 3, 1) - at(plain, 2, 1)) / 2);
  EXPECT_EQ(at(large, 27, 15), at(plain, 6, 3));
}

/** The encoder makes 8 bits of fewer. A header that says otherwise cuts the samples down to their
 *  range. */
tBytes WithDepth(tBytes file, uint8_t depth) {
  constexpr std::size_t kDepth = 42;
  file[kDepth] = static_cast<uint8_t>(depth - 1);
  return file;
}

TEST(Jpeg2000, KeepsSamplesInTheirRange) {
  for (const uint8_t depth : {1, 2, 5, 7}) {
    const tBytes file = WithDepth(Encode(60, 40, "1,8,u", ""), depth);
    EXPECT_EQ(Decode(file).Values(), Expected(file));
  }
}

TEST(Jpeg2000, HandsOutSamplesAsTheCallerWants) {
  const tBytes deep = Encode(60, 40, "1,12,u", "");
  std::vector<int32_t> swapped = Decode(deep).Values();
  for (int32_t& value : swapped) value = (value & 0xFF) << 8 | value >> 8;
  EXPECT_EQ(Decode(deep, {{kJ2kByteOrder, 1}}).Values(), swapped);
  EXPECT_EQ(Decode(deep, {{kJ2kForce32Bit, 1}}).Values(), Decode(deep).Values());
  EXPECT_EQ(Decode(deep, {{kJ2kPagedInput, 0}}).Values(), Decode(deep).Values());

  const tBytes bilevel = WithDepth(Encode(60, 40, "1,8,u", ""), 1);
  std::vector<int32_t> expanded = Decode(bilevel).Values();
  for (int32_t& value : expanded) value *= 255;
  EXPECT_EQ(Decode(bilevel, {{kJ2kExpandBilevel, 1}}).Values(), expanded);
}

/** Moves the packet headers of a picture of one tile out of its packets. They were written between
 *  markers, so that they can be found. */
tBytes PackHeaders(const tBytes& file, bool intoMainHeader) {
  const auto find = [&](uint8_t marker, std::size_t from) {
    while (from + 1 < file.size() && (file[from] != 0xFF || file[from + 1] != marker)) ++from;
    return from;
  };
  const std::size_t tilePart = find(0x90, 0), data = find(0x93, tilePart) + 2;
  tBytes headers, bodies;
  for (std::size_t packet = data; file[packet + 1] == 0x91;) {
    const std::size_t body = find(0x92, packet + 6) + 2;
    headers.insert(headers.end(), file.begin() + static_cast<std::ptrdiff_t>(packet) + 6,
                   file.begin() + static_cast<std::ptrdiff_t>(body));
    // Neither marker can be part of a body.
    const std::size_t next = std::min(find(0x91, body), find(0xD9, body));
    bodies.insert(bodies.end(), file.begin() + static_cast<std::ptrdiff_t>(body),
                  file.begin() + static_cast<std::ptrdiff_t>(next));
    packet = next;
  }
  const auto number = [](std::size_t value, int bytes) {
    tBytes out;
    while (bytes--) out.push_back(static_cast<uint8_t>(value >> 8 * bytes));
    return out;
  };
  const auto append = [](tBytes& to, const tBytes& from) {
    to.insert(to.end(), from.begin(), from.end());
  };
  tBytes segment = {0xFF, static_cast<uint8_t>(intoMainHeader ? 0x60 : 0x61)};
  append(segment, number(headers.size() + 3 + (intoMainHeader ? 4 : 0), 2));
  segment.push_back(0);
  if (intoMainHeader) append(segment, number(headers.size(), 4));
  append(segment, headers);

  tBytes packed(file.begin(), file.begin() + static_cast<std::ptrdiff_t>(tilePart));
  if (intoMainHeader) append(packed, segment);
  append(packed, {0xFF, 0x90, 0, 10, 0, 0});
  append(packed, number(14 + bodies.size() + (intoMainHeader ? 0 : segment.size()), 4));
  append(packed, {0, 1});
  if (!intoMainHeader) append(packed, segment);
  append(packed, {0xFF, 0x93});
  append(packed, bodies);
  append(packed, {0xFF, 0xD9});
  return packed;
}

TEST(Jpeg2000, FindsPacketHeadersWhereverTheyAre) {
  const tBytes file = Encode(90, 70, "3,8,u", "-SOP -EPH -r 9,1");
  const std::vector<int32_t> expected = Decode(file).Values();
  for (const bool intoMainHeader : {false, true}) {
    const tDecoded decoded = Decode(PackHeaders(file, intoMainHeader));
    EXPECT_EQ(decoded.result, kJ2kOk);
    EXPECT_EQ(decoded.Values(), expected);
  }
}

}  // namespace
