#include "kernel/task_load.h"

#include <utility>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "kernel/scheduler.h"
#include "kernel/task.h"

namespace {

std::int64_t interruptStart = 0;
std::int64_t interruptTime = 0;
int lastSecondOfInterrupts = 0;
int ticks = 0;

std::int64_t Now() { return host::tThreadTime().Microseconds(); }

}  // namespace

void task_load::InterruptBegins() {
  if (gDebugMode) interruptStart = Now();
}

void task_load::InterruptEnds() {
  if (gDebugMode && interruptStart) interruptTime += Now() - std::exchange(interruptStart, 0);
}

void task_load::Service() {
  if (!gDebugMode || ++ticks < 10) return;
  ticks = 0;
  lastSecondOfInterrupts = static_cast<int>(std::exchange(interruptTime, 0));
  for (tTask* task : scheduler::Tasks()) {
    if (!task->time || task->state == tTask::Ended) continue;
    const std::int64_t used = task->time->Microseconds();
    task->lastSecond = static_cast<int>(used - std::exchange(task->timeAtSnapshot, used));
  }
}

std::vector<tTaskLoad> TaskLoads() {
  tKernelLock lock;
  std::vector<tTaskLoad> loads{{"IRQ", lastSecondOfInterrupts}};
  for (const tTask* task : scheduler::Tasks()) {
    if (task->state != tTask::Ended) loads.push_back({task->name, task->lastSecond});
  }
  return loads;
}
