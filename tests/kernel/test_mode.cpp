#include <gtest/gtest.h>

#include "kernel/start.h"

TEST(TestMode, FollowsFromTheLastWord) {
  struct {
    const char* words;
    tTestMode mode;
  } const cases[] = {{"", tTestMode::None},
                     {"TEST", tTestMode::Test},
                     {"LCDTEST", tTestMode::LcdTest},
                     {"LCDTEST TUNINGTEST", tTestMode::TuningTest}};
  for (const auto& c : cases) {
    ChooseTestMode(c.words);
    EXPECT_EQ(TestMode(), c.mode) << c.words;
  }
  ChooseTestMode("");
}
