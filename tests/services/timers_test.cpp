#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "core/trace.h"
#include "kernel/mailbox.h"
#include "services/eventgen/timer_list.h"
#include "ui/toolkit/system.h"

namespace {

/** Ticks until the next mail, 0 when none comes. */
int TicksToMail(tTimerList& timers, const tMailbox& mailbox, int most = 2000) {
  const int before = MailCount(mailbox.Address());
  for (int tick = 1; tick <= most; ++tick) {
    timers.Advance(5);
    if (MailCount(mailbox.Address()) > before) return tick;
  }
  return 0;
}

TEST(Timers, ExpireOnceAtTheirTick) {
  struct {
    int delayMs, ticks;
  } const cases[] = {{-1, 1}, {0, 1}, {4, 1}, {5, 1}, {10, 2}, {14, 3}, {1000, 200}};
  bench::Run([&] {
    for (const auto& c : cases) {
      tMailbox mailbox;
      tTimerList timers;
      timers.Start(c.delayMs, -7, mailbox.Address());
      EXPECT_EQ(TicksToMail(timers, mailbox), c.ticks) << c.delayMs;
      EXPECT_EQ(mailbox.GetMail()->As<tTimerMessage>().key, -7);
      EXPECT_EQ(timers.Count(), 0);
    }
  });
}

TEST(Timers, PeriodicOnesGoOnUntilStopped) {
  bench::Run([] {
    tMailbox mailbox;
    tTimerList timers;
    timers.StartPeriodic(3, mailbox.Address());
    EXPECT_EQ(TicksToMail(timers, mailbox), 1);
    EXPECT_EQ(TicksToMail(timers, mailbox), 1);
    EXPECT_EQ(mailbox.GetMail()->As<tPeriodMessage>().periodMs, 5);
    timers.StopPeriodic(3, mailbox.Address());
    EXPECT_EQ(TicksToMail(timers, mailbox), 0);

    timers.StartPeriodic(20, mailbox.Address());
    timers.StartPeriodic(20, mailbox.Address());
    timers.Start(100, 20, mailbox.Address());
    timers.StopPeriodic(20, mailbox.Address());
    EXPECT_EQ(timers.Count(), 2) << "one of each kind is left";
    timers.Cancel(20, mailbox.Address());
    EXPECT_EQ(TicksToMail(timers, mailbox), 4) << "the cancel took the one-shot timer";
  });
}

TEST(Timers, EndWithTheirOwnerAndKeepTheirLimit) {
  bench::Run([] {
    tTimerList timers;
    {
      tMailbox gone;
      timers.StartPeriodic(5, gone.Address());
    }
    timers.Advance(5);
    EXPECT_EQ(timers.Count(), 0);

    tMailbox mailbox;
    for (int i = 0; i <= tTimerList::kMostTimers; ++i) timers.Start(5, 1, mailbox.Address());
    EXPECT_EQ(timers.Count(), tTimerList::kMostTimers);
    EXPECT_NE(TraceLine(0).find("dropped"), std::string::npos);
  });
}

TEST(Timers, ReachTheirOwnerThroughTheSystem) {
  bench::Run([] {
    tMailbox mailbox;
    System().StartTimer(300, 5, mailbox.Address());
    EXPECT_EQ(mailbox.WaitForMail(200), kTimedOut);
    EXPECT_EQ(mailbox.WaitForMail(200), kDone);
  });
}

}  // namespace
