#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "core/trace.h"
#include "host/clock.h"
#include "kernel/mailbox.h"
#include "kernel/task.h"

namespace {

struct tNumber : tMessageOf<tComponent::Tests, 1> {
  explicit tNumber(int value) : value(value) {}
  int value;
};

int TakeNumber(tMailbox& mailbox) {
  const auto message = mailbox.GetMail();
  return message ? message->As<tNumber>().value : -1;
}

TEST(Mailbox, MailComesInOrderAndStaysUntilTaken) {
  bench::Run([] {
    tMailbox mailbox;
    for (int i : {1, 2}) EXPECT_EQ(Post<tNumber>(mailbox.Address(), i), kDone);
    EXPECT_EQ(mailbox.WaitForMail(), kDone);
    EXPECT_EQ(MailCount(mailbox.Address()), 2);
    EXPECT_EQ(TakeNumber(mailbox), 1);
    EXPECT_EQ(TakeNumber(mailbox), 2);
    EXPECT_FALSE(mailbox.GetMail());
  });
}

TEST(Mailbox, MailForOneThatIsGoneNeverReachesItsSlotsNextOwner) {
  bench::Run([] {
    tMailAddress old;
    {
      tMailbox gone;
      old = gone.Address();
    }
    std::vector<tRef<tMailbox>> later;
    do {
      later.push_back(MakeRef<tMailbox>());
      ASSERT_TRUE(later.back()->Address());
    } while (later.back()->Address().index != old.index);
    EXPECT_EQ(Post<tNumber>(old, 1), kNoSuchMailbox);
    EXPECT_EQ(later.back()->GetMail(), nullptr);
    EXPECT_EQ(Post<tNumber>(later.back()->Address(), 1), kDone);
  });
}

TEST(Mailbox, ResetGivesANewAddressAndDropsTheMail) {
  bench::Run([] {
    tMailbox mailbox;
    const tMailAddress old = mailbox.Address();
    Post<tNumber>(old, 1);
    mailbox.Reset();
    EXPECT_FALSE(mailbox.GetMail());
    EXPECT_EQ(Post<tNumber>(old, 2), kNoSuchMailbox);
    EXPECT_EQ(Post<tNumber>(mailbox.Address(), 3), kDone);
  });
}

TEST(Mailbox, WithoutAFreeSlotItHasNoAddressAndTheOthersKeepTheirs) {
  bench::Run([] {
    std::vector<tRef<tMailbox>> all;
    do {
      all.push_back(MakeRef<tMailbox>());
    } while (all.back()->Address());
    EXPECT_EQ(TraceLine(0), "Mailbox registry full!");
    EXPECT_EQ(Post<tNumber>(all.back()->Address(), 1), kNoSuchMailbox);
    EXPECT_EQ(all.back()->WaitForMail(100), kTimedOut);
    all.erase(all.begin());
    all.back()->Reset();
    EXPECT_EQ(Post<tNumber>(all.back()->Address(), 1), kDone);
  });
}

TEST(Mailbox, WaitsEndAtTheirTick) {
  struct {
    int ms, atMost;
  } const cases[] = {{1, 100}, {100, 100}, {250, 200}, {12000, 12000}};
  for (const auto& c : cases) {
    bench::Run([&] {
      tMailbox mailbox;
      const std::int64_t start = host::TheClock().Milliseconds();
      EXPECT_EQ(mailbox.WaitForMail(c.ms), kTimedOut);
      const std::int64_t waited = host::TheClock().Milliseconds() - start;
      EXPECT_LE(waited, c.atMost);
      EXPECT_GT(waited, c.atMost - 100);
      EXPECT_EQ(MailCount(mailbox.Address()), 0);
    });
  }
}

TEST(Mailbox, SeveralWaitsEndAtOneTickAndTheOthersGoOn) {
  int ended = 0;
  for (int ms : {200, 200, 300}) {
    StartTask(CreateTask(90, "Waiter", [&ended, ms] {
      tMailbox mailbox;
      mailbox.WaitForMail(ms);
      ++ended;
    }));
  }
  bench::Wait(200);
  EXPECT_EQ(ended, 2);
  bench::Wait(100);
  EXPECT_EQ(ended, 3);
}

TEST(Mailbox, HoldsFiveHundredMessages) {
  bench::Run([] {
    tMailbox mailbox;
    for (int i = 0; i < 500; ++i) ASSERT_EQ(Post<tNumber>(mailbox.Address(), i), kDone);
    EXPECT_EQ(Post<tNumber>(mailbox.Address(), 500), kMailboxFull);
    EXPECT_EQ(TakeNumber(mailbox), 0);
    EXPECT_EQ(Post<tNumber>(mailbox.Address(), 501), kDone);
  });
}

}  // namespace
