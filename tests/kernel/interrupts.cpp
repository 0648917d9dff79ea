#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include "bench/task_bench.h"
#include "core/kernel_lock.h"
#include "kernel/event_flags.h"
#include "kernel/idle.h"
#include "kernel/mailbox.h"
#include "kernel/task.h"

namespace {

struct tByte : tMessageOf<tComponent::SerialServer, 1> {};

TEST(Interrupts, MailFromManyThreadsReachesATaskWhileAnotherIsBusy) {
  const bench::tBusyTasks beside;
  constexpr int kThreads = 3, kEach = 2000;
  std::atomic<bool> done = false;
  tMailAddress address;
  StartTask(CreateTask(120, "Reader", [&] {
    tMailbox mailbox;
    address = mailbox.Address();
    for (int i = 0; i < kThreads * kEach; ++i) {
      mailbox.WaitForMail();
      mailbox.GetMail();
    }
    done = true;
  }));
  AwaitAllTasks();
  StartTask(CreateTask(50, "Busy", [&] {
    while (!done) KernelSafePoint();
  }));
  std::vector<std::jthread> readers;
  for (int i = 0; i < kThreads; ++i) {
    readers.emplace_back([&] {
      for (int sent = 0; sent < kEach;) {
        tInterrupt interrupt;
        if (Post<tByte>(address) == kDone) ++sent;
      }
    });
  }
  readers.clear();
  AwaitAllTasks();
  EXPECT_TRUE(done);
}

TEST(Interrupts, EqualTasksTakeTurnsEvery100Ms) {
  bench::Wait(5);
  const bench::tBusyTasks beside;
  std::atomic<int> turns = 0;
  for (int own : {0, 1}) {
    StartTask(CreateTask(50, "Busy", [&turns, own] {
      while (turns < 10) {
        if (turns % 2 == own) ++turns;
        KernelSafePoint();
      }
    }));
  }
  while (turns < 10) bench::Tick();
  AwaitAllTasks();
}

TEST(InterruptsDeathTest, StoppingLeavesBusyTasksWhereTheyStand) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(
      {
        StartTask(CreateTask(50, "Busy", [] {
          for (;;) KernelSafePoint();
        }));
        StopKernel();
        std::exit(0);
      },
      testing::ExitedWithCode(0), "");
}

}  // namespace
