#include "recordings/log_path.h"

#include <gtest/gtest.h>

namespace {

TEST(LogPath, StaysInItsFolder) {
  EXPECT_EQ(LogPathOf(kSonarLog, 1, "..\\..\\a/b:c"), "B:\\Sonar\\.._.._a_b_c.slg");
  const tLogPath path = SplitLogPath("D:\\Radar\\Day 1.2.rlg");
  EXPECT_EQ(path.drive, 3);
  EXPECT_EQ(path.base, "Day 1.2");
  EXPECT_EQ(SplitLogPath("old.x\\name").Joined(), "A:\\old.x\\name");
  EXPECT_EQ(SplitLogPath("old.x\\name").base, "name");
  EXPECT_EQ(SplitLogPath("A:\\").base, "");
}

}  // namespace
