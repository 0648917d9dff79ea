#include "radar/target_list.h"

#include <gtest/gtest.h>

#include "core/geo/great_circle.h"

namespace {

constexpr tLatLon kBoat = tLatLon::Degrees(41, -71);

/** To the north, a hundredth of a mile a sample. */
void See(tTargetList& list, int at, std::vector<std::uint8_t> echo = {192}) {
  echo.insert(echo.begin(), at, 0);
  list.Acquire(kBoat, {0, 0.01F, echo});
}

TEST(RadarTargets, AnEchoIsFollowedAtItsRangeUntilItIsMissed) {
  tTargetList list;
  See(list, 200, {11, 9, 11});
  EXPECT_TRUE(list.All().empty());
  See(list, 200, {11, 10, 10});
  See(list, 299);
  See(list, 400);
  ASSERT_EQ(list.All().size(), 2U);
  EXPECT_NEAR(RhumbDistanceNm(kBoat, tLatLon(list.All()[0].Position())), 2.99, 0.005);

  for (int sweep = 0; sweep < 4; ++sweep) {
    EXPECT_EQ(list.All().size(), 2U);
    See(list, 400);
    list.EndSweep();
  }
  ASSERT_EQ(list.All().size(), 1U);
  EXPECT_EQ(list.All()[0].name.ToUtf8(), "R1");
}

TEST(RadarTargets, ListAndTracksHaveTheirLimits) {
  tTargetList list;
  for (int i = 0; i < 60; ++i) See(list, 150 * i);
  EXPECT_EQ(list.All().size(), 50U);
  for (int i = 0; i < 200; ++i) See(list, 0);
  EXPECT_EQ(list.All()[0].newest, 0);
  EXPECT_EQ(list.All()[0].oldest, 1);
}

}  // namespace
