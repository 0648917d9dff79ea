#include "core/assert_failed.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

TEST(AssertFailed, LeavesAReport) {
  const auto before = std::filesystem::current_path();
  std::filesystem::current_path(testing::TempDir());
  AssertFailed("a.cpp", 12, "x > 0", "x of a chart");
  std::ostringstream report;
  report << std::ifstream("Crash.txt").rdbuf();
  std::filesystem::remove("Crash.txt");
  std::filesystem::current_path(before);
  const std::string head = "Assert failed\nFile a.cpp, Line 12\nassert(x > 0)\nx of a chart\n";
  EXPECT_EQ(report.str().substr(0, head.size()), head);
  EXPECT_GT(report.str().size(), head.size());
}
