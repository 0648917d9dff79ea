#include "kernel/tick.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <thread>

#include "host/clock.h"

namespace {

/** Every sleep ends at once, at its time, and is written down; at 600 ms the program ends. */
class tLeapingClock : public host::Clock {
  std::int64_t Milliseconds() override { return now; }
  std::int64_t UtcSeconds() override { return 0; }
  std::int32_t ZoneOffset(std::int64_t) override { return 0; }
  void SleepUntil(std::int64_t time) override {
    now = time;
    std::fprintf(stderr, "%d ", static_cast<int>(time));
    if (time >= 600) std::_Exit(0);
  }
  std::int64_t now = 0;
};

void TickWithTrafficAndATimer() {
  constexpr int kTrafficMs = 100, kTimerEndsMs = 372;
  host::SetClock(new tLeapingClock);
  AddTickDuty(EventTick, 5, [now = 0](int ms) mutable {
    now += ms;
    if (ms != 5) std::_Exit(1);
    if (now == kTrafficMs) HurryTick();
    if (now < kTimerEndsMs) WantTickIn(kTimerEndsMs - now);
  });
  StartTick();
  for (;;) std::this_thread::sleep_for(std::chrono::seconds(1));
}

TEST(Tick, SleepsLongButForTrafficAndTimersAndLeavesNoPassOut) {
  // The thread never ends, so it gets a process of its own.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(TickWithTrafficAndATimer(), testing::ExitedWithCode(0),
              "^50 100 110 120 130 140 150 160 170 180 190 200 250 300 350 375 400 450 500 ");
}

TEST(Tick, LosesNothingOfAMonthAsleep) {
  static std::int64_t told = 0;
  const std::int64_t start = host::TheClock().Milliseconds(), month = 30 * 86'400'000LL;
  AddTickDuty(EventTick, 5, [](int ms) { told += ms; });
  for (int pass = 0; pass < 31; ++pass) RunTick(start + month + 5 * pass);
  EXPECT_NEAR(static_cast<double>(told), static_cast<double>(month), 1000);
}

}  // namespace
