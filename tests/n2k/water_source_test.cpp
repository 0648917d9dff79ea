#include "n2k/devices/water_source.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"

namespace {

TEST(WaterSource, WaitsForTheOneThatCountedBeforeTheUnitWasOff) {
  constexpr tN2kName kYesterdays{1}, kOther{2};
  const auto speaks = [](tWaterSource& source, const tN2kName& name) {
    source.TakeSilent();
    return source.Accepts({name}, true, true);
  };
  for (const bool hasGone : {false, true}) {
    tWaterSource source;
    source.Expect(kYesterdays);
    bench::Wait(60000);  // the network is switched on later
    EXPECT_FALSE(speaks(source, kOther));
    bench::Wait(9000);
    EXPECT_FALSE(speaks(source, kOther));
    EXPECT_TRUE(hasGone || speaks(source, kYesterdays));
    bench::Wait(2000);
    EXPECT_EQ(speaks(source, kOther), hasGone) << "in its place";
  }
  tWaterSource source(3000);
  source.Expect(kYesterdays);
  EXPECT_TRUE(source.Accepts({kYesterdays}, false, true));
  EXPECT_FALSE(speaks(source, kOther));
  bench::Wait(4000);
  EXPECT_TRUE(source.Accepts({kYesterdays}, false, true));
  EXPECT_TRUE(speaks(source, kOther)) << "it is there, and has no bottom";
}

TEST(WaterSource, GivesTheFirstOfTwoItsPlaceBack) {
  constexpr tN2kName kFirst{1}, kOther{2};
  tWaterSource source(3000);
  const auto counts = [&](const tN2kName& name, bool hasReading = true) {
    return source.Accepts({name}, hasReading, true);
  };
  for (const bool isOff : {false, true}) {
    EXPECT_TRUE(counts(kFirst));
    EXPECT_FALSE(counts(kOther));
    bench::Wait(isOff ? 11000 : 4000);
    EXPECT_TRUE(isOff ? source.TakeSilent() : counts(kFirst, false));
    EXPECT_TRUE(counts(kOther)) << "over deep water";
    EXPECT_FALSE(counts(kFirst, false));
  }
  EXPECT_TRUE(counts(kFirst));
  EXPECT_FALSE(counts(kOther));
}

}  // namespace
