#include <gmock/gmock.h>

#include <mutex>
#include <string>

#include "bench/task_bench.h"
#include "kernel/event_flags.h"
#include "kernel/mutex.h"
#include "kernel/task.h"

using testing::ElementsAre;

namespace {

void Start(int priority, std::function<void()> body) {
  StartTask(CreateTask(priority, "Helper", std::move(body)));
}

TEST(Mutex, GoesToTheMostUrgentWaiterAndAmongEqualsToTheFirst) {
  std::vector<std::string> holders;
  bench::Run([&] {
    tMutex mutex;
    mutex.Lock();
    mutex.Lock();
    const auto ask = [&](int priority, const char* name) {
      Start(priority, [&, name] {
        std::lock_guard lock(mutex);
        holders.push_back(name);
      });
    };
    ask(110, "first");
    ask(110, "second");
    ask(120, "urgent");
    mutex.Unlock();
    EXPECT_TRUE(holders.empty());
    EXPECT_TRUE(mutex.IsMine());
    mutex.Unlock();
    EXPECT_FALSE(mutex.IsMine());
  });
  EXPECT_THAT(holders, ElementsAre("urgent", "first", "second"));
}

TEST(Mutex, WhoHoldsItRunsAsUrgentlyAsItsWaiters) {
  std::vector<std::string> steps;
  bench::Run([&] {
    tMutex wanted, other;
    wanted.Lock();
    other.Lock();
    Start(200, [&] {
      std::lock_guard lock(wanted);
      steps.push_back("waiter");
    });
    Start(150, [&] { steps.push_back("between"); });
    other.Unlock();  // nobody wants this one: the holder stays raised
    steps.push_back("holder");
    wanted.Unlock();
    steps.push_back("holder again");
  });
  EXPECT_THAT(steps, ElementsAre("holder", "waiter", "between", "holder again"));
}

TEST(Mutex, TryLockNeverWaits) {
  bench::Run([] {
    tMutex mutex;
    EXPECT_TRUE(mutex.TryLock());
    EXPECT_TRUE(mutex.TryLock());
    Start(200, [&] { EXPECT_FALSE(mutex.TryLock()); });
    {
      mutex.Unlock();
      Start(200, [&] { EXPECT_FALSE(mutex.TryLock()); });
      mutex.Unlock();
    }
    Start(200, [&] {
      EXPECT_TRUE(mutex.TryLock());
      mutex.Unlock();
    });
  });
}

TEST(MutexDeathTest, WrongOrderStopsTheProgram) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  tMutex files(tLockRank::FileSystem), settings(tLockRank::UserData);
  std::lock_guard lock(settings);
  EXPECT_DEBUG_DEATH(files.Lock(), "wrong order");
}

TEST(EventFlags, CompleteWhenEveryBitIsSet) {
  int released = 0;
  bench::Run([&] {
    static constinit tEventFlags flags(3);
    const auto waiter = [&] {
      flags.Wait();
      ++released;
    };
    Start(120, waiter);
    Start(130, waiter);
    flags.Set(1);
    EXPECT_EQ(released, 0);
    flags.Set(2);
    EXPECT_EQ(released, 2);
    flags.Set(3);  // nobody waits: the next one takes it
    Start(120, waiter);
    EXPECT_EQ(released, 3);
    Start(120, waiter);
    EXPECT_EQ(released, 3);
    flags.Set(3);
  });
  EXPECT_EQ(released, 4);
}

}  // namespace
