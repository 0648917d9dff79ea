#include "instrument/start_up.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "instrument/task_table.h"
#include "kernel/task.h"

namespace {

// The aim is 5 ms. A PC that builds and tests on all its cores takes several times as long.
constexpr int kLongestUs = 20000;

TEST(StartUp, NoTaskHoldsTheOthersUp) {
  const std::filesystem::path folder = testing::TempDir() + "start-up";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  bench::AddFactoryFiles(folder);
  SetProgramPath(folder / "Mareva-10D");
  TakeLongestRun();
  bench::Boot(TaskTable(), PrepareUnit);
  bench::Wait(5000);
  const tLongestRun longest = TakeLongestRun();
  EXPECT_LT(longest.microseconds, kLongestUs) << longest.task << '\n' << longest.stack;
}

}  // namespace
