#include "services/sensors/radar_member.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"

TEST(RadarMember, AnAlarmThatIsSwitchedOffIsNoLongerRaised) {
  bench::Run([] {
    tRadarMember& member = RadarMember();
    kRadarAlarmSettings.Save({.firstOn = true, .first = 7, .secondOn = true, .second = 9});
    member.isFirstRaised = member.isSecondRaised = true;

    kRadarAlarmSettings.Save({.firstOn = false, .first = 7, .secondOn = true, .second = 11});
    EXPECT_FALSE(member.isFirstRaised);
    EXPECT_TRUE(member.isSecondRaised);
    EXPECT_EQ(member.alarms.second, 11);

    kRadarAlarmSettings.Save({.firstOn = true});
    EXPECT_FALSE(member.isFirstRaised) << "switching it on raises nothing";
    EXPECT_FALSE(member.isSecondRaised);
  });
}
