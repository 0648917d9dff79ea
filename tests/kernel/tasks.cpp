#include <gmock/gmock.h>

#include <chrono>
#include <mutex>
#include <semaphore>
#include <string>
#include <vector>

#include "bench/task_bench.h"
#include "core/kernel_lock.h"
#include "core/trace.h"
#include "host/clock.h"
#include "host/thread.h"
#include "kernel/event_flags.h"
#include "kernel/host_wait.h"
#include "kernel/idle.h"
#include "kernel/mutex.h"
#include "kernel/task.h"

using testing::ElementsAre;

namespace {

using tSteps = std::vector<std::string>;

/** Starts a task from within one; more urgent ones run at once. */
void Start(int priority, std::function<void()> body) {
  StartTask(CreateTask(priority, "Helper", std::move(body)));
}

TEST(Tasks, MoreUrgentOnesRunAtOnceAndAPreemptedTaskGoesBehindItsEquals) {
  tSteps steps;
  bench::Run(
      [&] {
        Start(50, [&] { steps.push_back("same"); });
        Start(50, [&] { steps.push_back("same, later"); });
        Start(51, [&] { steps.push_back("more urgent"); });
        steps.push_back("me");
      },
      50);
  EXPECT_THAT(steps, ElementsAre("more urgent", "same", "same, later", "me"));
}

TEST(Tasks, SleepIsCountedInStepsOf100Ms) {
  struct {
    int ms;
    std::int64_t atLeast, atMost;
  } const cases[] = {{50, 0, 0}, {100, 5, 100}, {250, 105, 200}, {12000, 11905, 12000}};
  for (const auto& c : cases) {
    bench::Run([&] {
      const std::int64_t start = host::TheClock().Milliseconds();
      TaskSleep(c.ms);
      const std::int64_t slept = host::TheClock().Milliseconds() - start;
      EXPECT_GE(slept, c.atLeast) << c.ms;
      EXPECT_LE(slept, c.atMost) << c.ms;
    });
  }
}

TEST(Tasks, LeavingTheKernelLockLetsAMoreUrgentTaskIn) {
  tSteps steps;
  static constinit tEventFlags flags(1);
  bench::Run([&] {
    Start(200, [&] {
      flags.Wait();
      steps.push_back("woken");
    });
    {
      tKernelLock lock;
      flags.Set(1);
      steps.push_back("still locked");
    }
    steps.push_back("after");
  });
  EXPECT_THAT(steps, ElementsAre("still locked", "woken", "after"));
}

TEST(Tasks, OthersRunWhileOneWaitsForThePcAndKeepsItsMutex) {
  static constinit tEventFlags flags(1);
  tSteps steps;
  tMutex mutex;
  std::binary_semaphore disk(0);
  bench::Run(
      [&] {
        Start(210, [&] {
          flags.Wait();
          steps.push_back(mutex.TryLock() ? "mutex is free" : "urgent");
          disk.release();
          std::lock_guard guard(mutex);
          steps.push_back("has the mutex");
        });
        Start(10, [&] { flags.Set(1); });
        std::lock_guard guard(mutex);
        bool answered;
        {
          tHostWait wait;
          answered = disk.try_acquire_for(std::chrono::seconds(10));
        }
        steps.push_back(answered ? "back" : "stood still");
      },
      30);
  EXPECT_THAT(steps, ElementsAre("urgent", "back", "has the mutex"));
}

TEST(Tasks, NoneGivesWayWhileItInitialisesAStatic) {
  static constinit tEventFlags flags(1);
  static tSteps steps;
  const auto table = [] {
    static const int made = [] {
      flags.Set(1);
      steps.push_back("made");
      return 7;
    }();
    return made;
  };
  bench::Run([&] {
    Start(140, [&] {
      flags.Wait();
      if (!steps.empty()) steps.push_back("read " + std::to_string(table()));
    });
    table();
  });
  EXPECT_THAT(steps, ElementsAre("made", "read 7"));
}

TEST(Tasks, ABoostEndsAtTheServiceThatFindsItUsedUp) {
  struct {
    int ms;
    bool endsAtFirst;
  } const cases[] = {{100, true}, {198, true}, {199, false}};
  for (const auto& c : cases) {
    bench::Run([&] {
      TaskStartPriorityBoost(150, c.ms);
      TaskSleep(100);
      bool rivalRan = false;
      Start(120, [&] { rivalRan = true; });
      EXPECT_EQ(rivalRan, c.endsAtFirst) << c.ms;
      TaskSleep(100);
      EXPECT_TRUE(rivalRan);
    });
  }
}

TEST(Tasks, AnInterruptWakesATaskOfTheIdleInstrument) {
  static constinit tEventFlags flags(1);
  bool woken = false;
  bench::Run([] {});
  StartTask(CreateTask(10, "Waiter", [&] {
    flags.Wait();
    woken = true;
  }));
  AwaitAllTasks();
  EXPECT_FALSE(woken);
  {
    tInterrupt interrupt;
    EXPECT_TRUE(InInterrupt());
    flags.Set(1);
  }
  AwaitAllTasks();
  EXPECT_TRUE(woken);
}

TEST(Tasks, IdleRunsWhenAllOthersWait) {
  bench::Run([] {
    bool othersDone = false;
    Start(1, [&] {
      TaskSleep(10);
      othersDone = true;
    });
    TakeIdleRan();
    WaitForIdle();
    EXPECT_TRUE(othersDone);
    EXPECT_FALSE(TakeIdleRan());
    TaskSleep(100);
    EXPECT_TRUE(TakeIdleRan());
  });
}

TEST(Tasks, LoadsShowWhoUsedTheLastSecond) {
  gDebugMode = true;
  bench::Wait(1000);
  bench::Run([] {
    const host::tThreadTime time;
    while (time.Microseconds() < 20000) KernelSafePoint();
    TaskSleep(1000);
    int most = 0;
    std::string name;
    for (const tTaskLoad& load : TaskLoads()) {
      if (load.microseconds > most) most = load.microseconds, name = load.name;
    }
    EXPECT_EQ(name, "Test");
    EXPECT_GE(most, 10000);
  });
  gDebugMode = false;
}

TEST(Tasks, TheLongestRunWithoutASafePointIsKnown) {
  TakeLongestRun();
  bench::Run([] {
    const host::tThreadTime time;
    while (time.Microseconds() < 20000) {
    }
  });
  const tLongestRun longest = TakeLongestRun();
  EXPECT_EQ(longest.task, "Test");
  EXPECT_GE(longest.microseconds, 10000);
}

}  // namespace
