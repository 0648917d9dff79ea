#include <gtest/gtest.h>

#include "services/testservice/tests.h"

namespace {

TEST(Tests, SupplyIsTheAverageOfTheLastReadings) {
  tTests tests;
  EXPECT_EQ(tests.Supply().centivolts, 1470) << "before the first reading";
  tests.MonitorSupply(1170);
  EXPECT_EQ(tests.Supply().centivolts, 1170);
  tests.MonitorSupply(1270);
  EXPECT_EQ(tests.Supply().centivolts, 1180);
  EXPECT_TRUE(tests.Supply().isExternal);
}

TEST(Tests, HeapHistoryForgetsItsOldestSamples) {
  tTests tests;
  for (int i = 0; i < 1000; ++i) tests.SampleHeap();
  EXPECT_EQ(tests.HeapHistory().size(), 799u);
}

}  // namespace
