#include "host/program.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <unistd.h>

TEST(Program, ASecondSignalEndsOneThatDoesNotEndByItself) {
  const auto beToldTwice = [] {
    host::WhenToldToEnd([] {});
    for (int i = 0; i < 2; ++i) {
      kill(getpid(), SIGTERM);
      usleep(200'000);
    }
    _exit(0);
  };
  EXPECT_EXIT(beToldTwice(), testing::KilledBySignal(SIGTERM), "");
}
