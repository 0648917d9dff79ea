#include "kernel/host/hardware.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "host/clock.h"

TEST(Hardware, DelaysLetTheTimePass) {
  struct {
    std::uint32_t us;
    int fewestMs, mostMs;
  } const cases[] = {{0, 0, 0}, {1, 1, 1}, {1001, 2, 2}, {500'000, 500, 505}, {250'000, 250, 255}};
  for (auto& c : cases) {
    bench::Run([&] {
      const auto start = host::TheClock().Milliseconds();
      DelayMicroseconds(c.us);
      const auto passed = host::TheClock().Milliseconds() - start;
      EXPECT_GE(passed, c.fewestMs) << c.us;
      EXPECT_LE(passed, c.mostMs) << c.us;
    });
  }
}
