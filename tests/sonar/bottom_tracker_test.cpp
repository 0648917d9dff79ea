#include "sonar/engine/bottom_tracker.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

namespace {

constexpr int kGainByte = 10;

struct tWater {
  const char* name;
  float range = 66;
  float depth = 40;  // 0 for none
  bool secondEcho = false;
  float weed = 0;  // feet
  int noise = 0;
};

tEchoes PingOver(const tWater& water, std::mt19937& random) {
  const float perSample = water.range / kPingSamples;
  const auto ground = [&](float in, float strength) {
    const float samples = in / perSample;
    return samples < 0 ? 0 : strength * std::min(samples / 6, 1.0F) * std::exp(-samples / 150);
  };
  tEchoes echoes;
  for (int i = 0; i < kPingSamples; ++i) {
    const float feet = static_cast<float>(i) * perSample;
    float echo = 200 * std::exp(-static_cast<float>(i) / 20);
    if (water.depth > 0) echo += ground(feet - water.depth, 210);
    if (water.secondEcho) echo += ground(feet - 2 * water.depth, 110);
    if (feet < water.depth && feet > water.depth - water.weed) echo += 25 + random() % 30;
    echoes[i] = static_cast<std::uint8_t>(std::min(echo + random() % (water.noise + 1), 255.0F));
  }
  return echoes;
}

/** With played pings, and with a transducer's. */
class BottomTracker : public testing::TestWithParam<bool> {
 protected:
  tBottom Ping(const tWater& water, int times = 1) {
    tBottom bottom;
    for (int i = 0; i < times; ++i) {
      bottom =
          tracker->DetectBottom(PingOver(water, random), {0, water.range}, kGainByte, GetParam());
    }
    return bottom;
  }
  void Restart() { tracker.emplace(k200kHz); }

  std::optional<tBottomTracker> tracker{k200kHz};
  std::mt19937 random;
};
INSTANTIATE_TEST_SUITE_P(Sonar, BottomTracker, testing::Bool());

TEST_P(BottomTracker, SettlesOnALevelBottomAndStays) {
  const tWater waters[] = {{"clear"},
                           {.name = "shallow", .range = 11, .depth = 7},
                           {.name = "deep", .range = 885, .depth = 600},
                           {.name = "second echo", .depth = 24, .secondEcho = true},
                           {.name = "weed", .weed = 5},
                           {.name = "noise", .noise = 30},
                           {"all", 66, 24, true, 3, 15}};
  for (const tWater& water : waters) {
    Restart();
    Ping(water, 30);
    for (int i = 0; i < 200; ++i) {
      const tBottom bottom = Ping(water);
      ASSERT_TRUE(bottom.isFound) << water.name << ", ping " << i;
      ASSERT_NEAR(bottom.depth, water.depth, 0.03 * water.range) << water.name << ", ping " << i;
    }
  }
}

TEST_P(BottomTracker, WeedLiesBetweenTopAndDepth) {
  const tBottom bottom = Ping({.name = "weed", .weed = 5}, 30);
  EXPECT_NEAR(bottom.top, 35, 0.5);
  EXPECT_NEAR(bottom.depth, 40 + 24 * 66 / 2000.0, 0.3);
}

TEST_P(BottomTracker, FollowsASlope) {
  tWater water{.name = "slope", .depth = 15, .noise = 10};
  Ping(water, 30);
  for (const float step : {0.15F, -0.15F}) {
    for (int i = 0; i < 250; ++i) {
      water.depth += step;
      const tBottom bottom = Ping(water);
      ASSERT_TRUE(bottom.isFound) << water.depth;
      ASSERT_NEAR(bottom.depth, water.depth, 0.03 * water.range);
    }
  }
}

TEST_P(BottomTracker, FindsNoneWhereThereIsNone) {
  for (const int noise : {0, 10, 60}) {
    Restart();
    for (int i = 0; i < 300; ++i) {
      ASSERT_FALSE(Ping({.name = "open water", .depth = 0, .noise = noise}).isFound) << noise;
    }
  }
}

TEST_P(BottomTracker, SearchesFromShallowToDeepWhenItIsLost) {
  Ping({"clear"}, 30);
  const tWater none{.name = "open water", .depth = 0};
  int pings = 0;
  while (Ping(none).isFound) ASSERT_LT(++pings, 15);

  std::vector<float> tried = {tracker->ExpectedDepth()};
  for (int i = 0; i < 25; ++i) {
    Ping(none);
    if (tracker->ExpectedDepth() != tried.back()) tried.push_back(tracker->ExpectedDepth());
  }
  EXPECT_EQ(tried, (std::vector{tracker->LastDepth(), 13.0F, 130.0F, 1300.0F, tracker->LastDepth(),
                                13.0F}));
  EXPECT_NEAR(Ping({.name = "back", .depth = 20}, 15).depth, 20, 2);
}

}  // namespace
