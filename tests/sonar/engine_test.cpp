#include <gmock/gmock.h>

#include <algorithm>

#include "sonar/engine/sonar_channel.h"

namespace {

using testing::ElementsAre;

tEchoes EchoBetween(int first, int end, int strength, tEchoes echoes = {}) {
  std::fill(echoes.begin() + first, echoes.begin() + end, strength);
  return echoes;
}

TEST(Echoes, KeepTheirDepthsInAnotherRange) {
  const std::uint8_t logged[] = {1, 9, 3, 4};  // 10 to 50 ft
  const struct {
    tDepthSpan span;
    std::array<std::uint8_t, 4> placed;
  } cases[] = {{{10, 50}, {1, 9, 3, 4}}, {{20, 40}, {9, 9, 3, 3}}, {{0, 40}, {0, 1, 9, 3}},
               {{10, 90}, {9, 4, 0, 0}}, {{50, 90}, {0, 0, 0, 0}}, {{0, 10}, {0, 0, 0, 0}}};
  for (auto& c : cases) {
    std::array<std::uint8_t, 4> placed = {7, 7, 7, 7};
    PlaceSamples(logged, {10, 50}, placed, c.span);
    EXPECT_EQ(placed, c.placed) << c.span.upper << " to " << c.span.lower;
  }
}

TEST(PingParameters, PeriodGoesByRangeSpeedAndLog) {
  const struct {
    float pingSpeed;
    tPingCircumstances now;
    bool logs;
    int periodMs;
  } cases[] = {
      {0, {}, false, 150},
      {0, {.frequency = k50kHz}, false, 300},
      {0, {.frequency = k50kHz, .alternates = true}, false, 150},
      {1, {}, false, 100},
      {1, {.mayHurry = true}, false, 75},
      {0, {.isPlayed = true}, false, 70},
      {1, {.isPlayed = true, .mayHurry = true}, true, 40},
      {1, {.isPlayed = true, .alternates = true, .mayHurry = true}, true, 80},
  };
  for (auto& c : cases) {
    tSonarSettings settings;
    settings.features.automaticChart = false;
    settings.range.lowerLimit = 95;
    settings.range.pingSpeed = c.pingSpeed;
    settings.log.on = c.logs;
    const tPingParameters ping = ComputePingParameters(settings, c.now);
    EXPECT_EQ(ping.periodMs, c.periodMs) << &c - cases;
    EXPECT_EQ(ping.sampleInterval, 18);
  }
}

TEST(PingParameters, AnAutomaticChartListensDownToTheBottom) {
  const tPingParameters ping = ComputePingParameters({}, {.expectedDepth = 700, .pulseColumn = 2});
  EXPECT_EQ(ping.rangeInUse, 900);
  EXPECT_EQ(ping.periodMs, 775);
  EXPECT_EQ(ping.pulseLength, 1400);
}

TEST(PingParameters, TheTransmitterCoolsWhateverIsSet) {
  constexpr int kLongestPart = 500;  // of the time from ping to ping
  tSonarSettings settings;
  for (const float lowerLimit : {10, 30, 60, 120, 240, 500, 1000, 2000, 5000}) {
    for (const float speed : {-1.0F, 0.0F, 1.0F}) {
      for (int pulse = 0; pulse <= kLongestPulseColumn; ++pulse) {
        for (const tFrequency frequency : {k50kHz, k200kHz}) {
          settings.range.lowerLimit = lowerLimit;
          settings.range.pingSpeed = speed;
          const tPingParameters ping = ComputePingParameters(
              settings, {.frequency = frequency, .pulseColumn = pulse, .mayHurry = true});
          EXPECT_GE(ping.periodMs * 1000, kLongestPart * ping.pulseLength)
              << lowerLimit << " ft, speed " << speed << ", pulse " << pulse;
        }
      }
    }
  }
}

TEST(FishTracker, TellsFishByHowLongAndHowStrong) {
  constexpr int kThreshold = 16;  // 15, or the gain byte and one blob
  const struct {
    int pings, excess, first;
    std::vector<int> sizes;
  } cases[] = {{4, 23, 500, {}},   {5, 15, 500, {}},    {5, 17, 500, {0}}, {5, 33, 500, {1}},
               {8, 100, 500, {2}}, {30, 200, 500, {3}}, {30, 200, 990, {}}};  // on the bottom
  for (auto& c : cases) {
    tFishTracker tracker;
    tracker.AddPing({}, kThreshold - 1, 100, 1000);
    const tEchoes fish = EchoBetween(c.first, c.first + 10, kThreshold + c.excess);
    for (int i = 0; i < c.pings; ++i)
      EXPECT_TRUE(tracker.AddPing(fish, kThreshold - 1, 100, 1000).empty());
    std::vector<int> sizes;
    for (const tFish& found : tracker.AddPing({}, kThreshold - 1, 100, 1000)) {
      sizes.push_back(found.sizeClass);
      EXPECT_EQ(found.top, c.first);
    }
    EXPECT_EQ(sizes, c.sizes) << &c - cases;
  }
}

TEST(SurfaceFilter, TakesClutterAndLeavesFishAndBottom) {
  const tEchoes water = EchoBetween(1500, 1700, 200, EchoBetween(0, 200, 60));
  tSurfaceFilter filter;
  tEchoes samples;
  for (int i = 0; i < 20; ++i) filter.Apply(samples = water, 3, 10, 1500, true);
  filter.Apply(samples = EchoBetween(150, 160, 180, water), 3, 10, 1500, true);
  EXPECT_EQ(samples[0], 60) << "the surface line";
  EXPECT_EQ(samples[100], 0);
  EXPECT_GT(samples[155], 90);
  EXPECT_EQ(samples[1600], 200);
}

class Channel : public testing::Test {
 protected:
  void Ping(const tEchoes& echoes, int times, std::uint8_t noise = 0) {
    tNoiseWindow window;
    window.fill(noise);
    for (int i = 0; i < times; ++i) {
      channel.Listen(window, settings);
      channel.Process(echoes, std::nullopt, settings);
    }
  }
  const tSensitivity& Chart() const { return channel.sensitivities[kChartDisplay]; }

  const tEchoes bottom = EchoBetween(1200, 1400, 150);
  tSonarSettings settings;
  tSonarChannel channel{k200kHz};
};

TEST_F(Channel, TurnsItsGainDownForNoiseAndClutter) {
  Ping(bottom, 30);
  EXPECT_EQ(Chart().level, 100);
  Ping(bottom, 30, 20);
  EXPECT_EQ(channel.gain.gainByte, 20);

  settings.features.fishDepths = false;  // would filter it away
  const tEchoes murky = EchoBetween(1200, 1400, 150, EchoBetween(0, kPingSamples, 12));
  Ping(murky, 300);
  EXPECT_NEAR(channel.gain.gainByte, 12, 2);
}

TEST_F(Channel, AutomaticSensitivityKeepsTheBottomInSight) {
  Ping(bottom, 60);
  EXPECT_TRUE(channel.AdjustGain(kChartDisplay, -1, settings));
  Ping(bottom, 5);
  EXPECT_EQ(Chart().level, 99) << "the first step counts, though the automatic gain is above 100";
  EXPECT_FALSE(channel.AdjustGain(kChartDisplay, -99, settings));
  Ping(bottom, 5);
  EXPECT_NEAR(channel.gain.gainByte, 150, 4);

  const int level = Chart().level;
  settings.filters[k200kHz].autoSensitivity = false;
  Ping(bottom, 5);
  EXPECT_EQ(Chart().level, level);
  EXPECT_TRUE(channel.AdjustGain(kChartDisplay, -level, settings));
  EXPECT_FALSE(channel.AdjustGain(kChartDisplay, 130, settings));
  EXPECT_EQ(Chart().level, 100);
}

TEST_F(Channel, ASlowChartLeavesPingsOut) {
  std::vector<int> columns;
  for (const int speed : {8, 4, 0}) {
    settings.range.chartSpeed = speed;
    columns.push_back(0);
    for (int i = 0; i < 90; ++i) columns.back() += channel.MakesColumn(settings.range);
  }
  EXPECT_THAT(columns, ElementsAre(90, 19, 10));

  // Those of a slow log come about as seldom as its columns did, and all count.
  for (const int missing : {8, 7, 9, 8, 7, 9, 9, 7, 8}) {
    for (int i = 0; i < missing; ++i) channel.MissPing();
    EXPECT_TRUE(channel.MakesColumn(settings.range));
  }
}

}  // namespace
