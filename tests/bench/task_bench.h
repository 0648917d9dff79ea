#pragma once

#include <functional>
#include <initializer_list>
#include <span>

#include "kernel/start.h"

/** Runs the kernel in a test, on a clock that is turned by hand: instrument time takes no time of
 *  ours, and every run gives the same result. The kernel lives as long as the test program.
 *
 *  From then on the test's own thread lets the tasks run at its safe points, and goes on when all of
 *  them rest: none works beside it on the data that it looks at or changes. */
namespace bench {

/** Names, at file level, services that the test program needs: they start with the kernel. */
struct tServices {
  tServices(std::initializer_list<tTaskRow> rows);
};

/** Starts the kernel with a whole task table instead, such as the unit's own, after what has to be
 *  done before any task runs. Comes first. */
void Boot(
    std::span<const tTaskRow> table, const std::function<void()>& prepare = [] {});

/** Runs the body as a task until it returns, letting time pass while it waits. */
void Run(std::function<void()> body, int priority = 100);
/** Lets instrument time pass. Afterwards every task has done all that it had to do up to then. */
void Wait(int ms);
/** One tick of 5 ms while tasks may be busy: does not wait for them. */
void Tick();

/** While one lives, the test's own thread does not wait for the tasks: they are busy beside it. */
class tBusyTasks {
 public:
  tBusyTasks();
  ~tBusyTasks();
  tBusyTasks(const tBusyTasks&) = delete;
  tBusyTasks& operator=(const tBusyTasks&) = delete;

 private:
  const bool before;
};

}  // namespace bench
