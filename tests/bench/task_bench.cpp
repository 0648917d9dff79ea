#include "bench/task_bench.h"

#include <gtest/gtest.h>

#include <utility>
#include <vector>

#include "bench/hand_clock.h"
#include "core/kernel_lock.h"
#include "host/thread.h"
#include "kernel/component_server.h"
#include "kernel/idle.h"
#include "kernel/static_guard.h"
#include "kernel/task.h"
#include "kernel/tick.h"

namespace {

constexpr int kStepMs = 5;
constexpr int kLongestBodyMs = 3600 * 1000;

tHandClock& HandClock() {
  static auto& clock = *new tHandClock;
  return clock;
}

std::vector<tTaskRow>& Table() {
  static auto& table =
      *new std::vector<tTaskRow>{{"Idle", 0, tTaskRow::Task, IdleMain},
                                 {"ComponentServer", 255, tTaskRow::Task, ComponentServerMain}};
  return table;
}

bool started = false;

/** True for the test's own thread alone, and for none in a program that runs no test. */
constinit thread_local bool awaitsTasks = false;
void (*kernelsSafePoint)();

void SafePoint() {
  // A task that needs the same static as this thread would never come to rest.
  if (!awaitsTasks || HoldsKernelLock() || IsInitialisingStatic()) return kernelsSafePoint();
  const bench::tBusyTasks once;  // the waiting ends at a safe point, too
  kernelsSafePoint();
  AwaitAllTasks();
}

void Start() {
  if (!started) bench::Boot(Table());
}

}  // namespace

bench::tServices::tServices(std::initializer_list<tTaskRow> rows) {
  Table().insert(Table().end(), rows);
}

bench::tBusyTasks::tBusyTasks() : before(std::exchange(awaitsTasks, false)) {}
bench::tBusyTasks::~tBusyTasks() { awaitsTasks = before; }

void bench::Boot(std::span<const tTaskRow> table, const std::function<void()>& prepare) {
  started = true;
  host::StayOnOneCore();
  host::SetClock(&HandClock());
  prepare();
  {
    tKernelLock lock;  // no task runs yet
    StartKernel(table);
    kernelsSafePoint = std::exchange(kernel_lock::onSafePoint, SafePoint);
    awaitsTasks = testing::UnitTest::GetInstance()->current_test_suite();
  }
  AwaitAllTasks();
}

void bench::Run(std::function<void()> body, int priority) {
  Start();
  bool done = false;
  StartTask(CreateTask(priority, "Test", [&] {
    body();
    done = true;
  }));
  AwaitAllTasks();
  for (int ms = 0; !done; ms += kStepMs) {
    ASSERT_LT(ms, kLongestBodyMs) << "the test's task waits for something that never comes";
    Wait(kStepMs);
  }
}

void bench::Tick() {
  const tBusyTasks beside;
  HandClock().Turn(kStepMs);
  RunTick(HandClock().Milliseconds());
}

void bench::Wait(int ms) {
  Start();
  for (; ms > 0; ms -= kStepMs) {
    Tick();
    AwaitAllTasks();
  }
}
