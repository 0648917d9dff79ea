#include <gtest/gtest.h>

#include "kernel/start.h"

TEST(TestMode, FollowsFromTheLastWord) {
  struct {
    std::vector<std::string> arguments;
    tTestMode mode;
  } const cases[] = {{{}, tTestMode::None},
                     {{"TEST"}, tTestMode::Test},
                     {{"-x", "LCDTEST"}, tTestMode::LcdTest},
                     {{"TUNINGTEST", "LCDTEST"}, tTestMode::TuningTest},
                     {{"/home/me/MY TEST/BATTEST.gpx"}, tTestMode::None}};
  for (const auto& c : cases) {
    ChooseTestMode(c.arguments);
    EXPECT_EQ(TestMode(), c.mode) << testing::PrintToString(c.arguments);
  }
  ChooseTestMode({});
}
