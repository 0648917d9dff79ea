#include <gmock/gmock.h>

#include <cmath>

#include "core/memory_stream.h"
#include "sonar/player/log_reader.h"
#include "sonar/player/made_up_pings.h"

namespace {

using testing::ElementsAre;

const tSonarPingHeader kFullPing{
    {10, 70}, {33.5F, true}, true,   {18.5F, std::nullopt, 4.0F}, 3.25F, {{5000000, -7900000}},
    12.0F,    33.0F,         123456, {{4.5F, 1.5F, {20, true}}}};

tByteArray Slope(int count) {
  tByteArray samples(count);
  for (int i = 0; i < count; ++i) samples[i] = static_cast<std::uint8_t>(40 + 200 * i / count);
  return samples;
}

TEST(SonarLog, RecordsComeBackAtEveryQuality) {
  for (const int size : {100, 500, 2400, 2450, 4096}) {
    const tSonarLogHeader log = tSonarLogHeader::For(size);
    for (const tSonarPingHeader& header : {kFullPing, tSonarPingHeader{.span = {0, 60}}}) {
      const tByteArray record = EncodePing(log, header, Slope(2300));
      ASSERT_EQ(std::ssize(record), size);
      const tLoggedPing ping = DecodePing(log, record).value();
      EXPECT_TRUE(static_cast<const tSonarPingHeader&>(ping) == header) << size;
      EXPECT_NEAR(ping.samples[ping.samples.size() / 2], 140, 8) << size;
    }
  }
}

TEST(SonarLog, APingWithoutRoomEndsHigherUp) {
  const tSonarLogHeader log{112, 0};
  const tLoggedPing ping =
      DecodePing(log, EncodePing(log, {.span = {20, 100}}, Slope(192))).value();
  EXPECT_EQ(ping.samples.size(), 96U);
  EXPECT_EQ(ping.span, (tDepthSpan{20, 60}));
}

TEST(SonarLog, RecordsThatNoSonarMadeAreRefused) {
  const tSonarLogHeader log = tSonarLogHeader::For(2450);
  const tSonarPingHeader bad[] = {
      {.span = {0, 4.5F}},     {.span = {-1, 60}},
      {.span = {60, 60}},      {.span = {0, NAN}},
      {.span = {0, INFINITY}}, {.span = {0, 60}, .position = {{0, INT32_MIN}}}};
  for (const auto& header : bad) EXPECT_FALSE(DecodePing(log, EncodePing(log, header, Slope(100))));
  EXPECT_FALSE(DecodePing(log, EncodePing(log, kFullPing, {})));
  tByteArray contradicting = EncodePing(log, kFullPing, Slope(100));
  contradicting[0] &= ~7;
  EXPECT_FALSE(DecodePing(log, contradicting));
}

TEST(SonarLog, HeadersThatCanBePlayed) {
  const struct {
    std::vector<int> words;
    int recordSize;
  } cases[] = {{{1, 0, 2450, 0, 0}, 2450}, {{2450, 0, 0}, 2450},      {{0, 0, 40, 2048, 0}, 40},
               {{2, 0, 2450, 0, 0}, 0},    {{1, 0, 0, 0, 0}, 0},      {{1, 0, 4097, 0, 0}, 0},
               {{1, 0, 500, 1000, 0}, 0},  {{1, 0, 500, 1024, 1}, 0}, {{}, 0}};
  for (auto& c : cases) {
    tMemoryStream file;
    for (const int word : c.words) file.WriteInt16(word);
    EXPECT_EQ(tSonarLogHeader::Read(file).value_or(tSonarLogHeader()).recordSize, c.recordSize);
  }
}

/** One record for each depth; a negative one is damaged. */
bool OpenLog(tSonarLogReader& reader, const std::vector<int>& depths, bool isBuiltIn) {
  const tSonarLogHeader log = tSonarLogHeader::For(100);
  tByteArray bytes = log.Encode();
  for (const int depth : depths) {
    const tByteArray record = EncodePing(
        log, {.span = {0, depth < 0 ? 0.0F : 60}, .depth = {static_cast<float>(depth), true}},
        Slope(100));
    bytes.insert(bytes.end(), record.begin(), record.end());
  }
  bytes.resize(bytes.size() + 60);  // the card was pulled
  const tRefArray<std::uint8_t> file(static_cast<int>(bytes.size()));
  std::ranges::copy(bytes, file.Get());
  return reader.Open(file, isBuiltIn);
}

/** 0 where it fails. */
std::vector<int> Play(tSonarLogReader& reader, int pings) {
  std::vector<int> depths;
  while (pings-- > 0)
    depths.push_back(static_cast<int>(reader.Next().value_or(tLoggedPing()).depth.value));
  return depths;
}

TEST(SonarLogReader, PlaysWithoutAnEnd) {
  const struct {
    std::vector<int> logged;
    bool isBuiltIn;
    std::vector<int> played;
  } cases[] = {{{1, 2, 3}, false, {1, 2, 3, 1, 2, 3, 1}},
               {{1, 2, 3}, true, {1, 2, 3, 2, 1, 2, 3}},
               {{1, 2, -1, 4}, false, {1, 2, 1, 2, 1}},
               {{1, 2, 3, -1, 5}, true, {1, 2, 3, 2, 1, 2, 3, 2}},
               {{1, -1}, true, {1, 1, 1}},
               {{150}, true, {44, 44}},
               {{-1}, true, {0, 0}},
               {{-1, 2}, false, {0}}};
  for (auto& c : cases) {
    tSonarLogReader reader;
    ASSERT_TRUE(OpenLog(reader, c.logged, c.isBuiltIn));
    EXPECT_EQ(Play(reader, static_cast<int>(c.played.size())), c.played);
  }
  tSonarLogReader empty;
  EXPECT_FALSE(OpenLog(empty, {}, false));
}

TEST(SonarLogReader, RewindsFromTheFarEdgeOfTheChart) {
  tSonarLogReader reader;
  ASSERT_TRUE(OpenLog(reader, {1, 2, 3, 4, 5, 6, 7}, false));
  Play(reader, 6);
  reader.Step(false, 3);
  EXPECT_FALSE(reader.IsForward());
  EXPECT_THAT(Play(reader, 4), ElementsAre(2, 1, 7, 6));
  reader.Step(true, 3);
  EXPECT_THAT(Play(reader, 2), ElementsAre(3, 4));
}

TEST(MadeUpPings, HaveTheirBottomWhereTheySay) {
  tMadeUpPings pings(true);
  tLoggedPing ping;
  for (int i = 0; i < tMadeUpPings::kPings; ++i) {
    ping = pings.Next();
    ASSERT_GT(ping.samples.at(std::lround(ping.depth.value * 15)), 130) << i;
  }
  EXPECT_FLOAT_EQ(ping.depth.value, 15);
}

}  // namespace
