#include "kernel/scheduler.h"

#include <algorithm>
#include <thread>
#include <utility>

#include "core/assert_failed.h"
#include "core/kernel_lock.h"
#include "host/stack.h"
#include "kernel/idle.h"
#include "kernel/static_guard.h"
#include "kernel/task.h"
#include "kernel/task_load.h"

// One task holds the baton and runs; all others wait for theirs. `running` is null while the
// processor has stopped: then whoever makes a task ready starts it on leaving the kernel lock.
namespace {

constinit thread_local tTask* self = nullptr;

tTask* running = nullptr;
tTaskList ready;
bool turnIsOver = false;
bool stopping = false;
int tasksAside = 0;  // in a call of the PC

bool stoodStill = false;
// A host thread that wants to know when no task runs any more.
bool watched = false;
tBaton standstill;

bool measuring = false;
std::int64_t runStart = 0;
tLongestRun longestRun;

bool ShouldSwitch() {
  if (stopping) return running;
  const tTask* first = ready.First();
  if (!first || !running) return first;
  return first->Priority() > running->Priority() ||
         (turnIsOver && first->Priority() == running->Priority());
}

void Reconsider() {
  kernel_lock::giveWay.store(ShouldSwitch() || measuring, std::memory_order_relaxed);
}

void StartRun() {
  if (measuring) runStart = self->time->Microseconds();
}

/** At a safe point, where the next run begins if the task goes on. */
void EndRun() {
  if (!measuring) return;
  const std::int64_t now = self->time->Microseconds();
  const auto length = static_cast<int>(now - std::exchange(runStart, now));
  if (length <= longestRun.microseconds) return;
  longestRun = {self->name, length, host::CallStack()};
  StartRun();  // finding the callers' names takes milliseconds
}

tTask* ChooseNext() {
  running = stopping ? nullptr : ready.TakeFirst();
  turnIsOver = false;
  if (running) {
    running->state = tTask::Running;
  } else {
    stoodStill = true;
    if (std::exchange(watched, false)) standstill.Give();
  }
  Reconsider();
  return running;
}

void StartNext() {
  tTask* next = ChooseNext();
  kernel_lock::LeaveQuietly();
  if (next) next->baton.Give();
}

void HandOver() {
  EndRun();
  StartNext();
  self->baton.Await();
  KernelLock();
  StartRun();
}

void SafePoint() {
  if (HoldsKernelLock()) return;
  KernelLock();
  if (running && running == self) {
    if (IsInitialisingStatic()) return kernel_lock::LeaveQuietly();
    if (ShouldSwitch()) {
      self->state = tTask::Ready;
      ready.Insert(self);
      HandOver();
    } else {
      EndRun();
      Reconsider();
    }
  } else if (!running && ShouldSwitch()) {
    return StartNext();
  }
  kernel_lock::LeaveQuietly();
}

/** Call it with the kernel lock held once, which stays so. */
void AwaitStandstill() {
  while (running || tasksAside > 0 || (ready.First() && !stopping)) {
    watched = true;
    kernel_lock::LeaveQuietly();
    standstill.Await();
    KernelLock();
  }
}

}  // namespace

/** Where every task begins: crash reports end at this name. */
void ThreadStart(tTask* task) {
  self = task;
  host::NameThread(task->name.c_str());
  task->baton.Await();
  {
    tKernelLock lock;
    task->time.emplace();
    StartRun();
  }
  std::exchange(task->entry, {})();

  KernelLock();
  task->state = tTask::Ended;
  EndRun();
  self = nullptr;
  StartNext();
}

std::vector<tTask*>& scheduler::Tasks() {
  static auto& tasks = *new std::vector<tTask*>;
  return tasks;
}

void scheduler::MakeReady(tTask* task) {
  task->state = tTask::Ready;
  ready.Insert(task);
  Reconsider();
}

void scheduler::Block(tTask::tState state) {
  STOP_UNLESS(self && self == running, "only a task can wait");
  STOP_UNLESS(kernel_lock::Depth() == 1, "a task waits while it holds the kernel lock");
  STOP_UNLESS(!IsInitialisingStatic(), "a task waits while it initialises a static");
  self->state = state;
  HandOver();
}

bool scheduler::StepAside() {
  if (!self || HoldsKernelLock() || IsInitialisingStatic()) return false;
  KernelLock();
  if (self != running) {  // aside already
    kernel_lock::LeaveQuietly();
    return false;
  }
  ++tasksAside;
  self->state = tTask::Waiting;
  EndRun();
  StartNext();
  return true;
}

void scheduler::ComeBack() {
  KernelLock();
  --tasksAside;
  MakeReady(self);
  running ? kernel_lock::LeaveQuietly() : StartNext();
  self->baton.Await();
  tKernelLock lock;
  StartRun();
}

bool TakeIdleRan() {
  tKernelLock lock;
  return std::exchange(stoodStill, !running);
}

void AwaitAllTasks() {
  tKernelLock lock;
  AwaitStandstill();
}

void StopKernel() {
  KernelLock();
  stopping = true;
  Reconsider();
  AwaitStandstill();
}

void scheduler::Service() {
  for (tTask* task : Tasks()) {
    if (task->boostTicks > 0 && --task->boostTicks == 0) task->SetOwnPriority(task->basePriority);
    if (task->sleepTicks > 0 && --task->sleepTicks == 0) MakeReady(task);
  }
  turnIsOver = running && ready.First() && ready.First()->Priority() == running->Priority();
  Reconsider();
}

void tTask::SetOwnPriority(int to) {
  ownPriority = to;
  if (!held) UpdatePriority();
}

void tTask::UpdatePriority() {
  int wanted = ownPriority;
  for (const tMutex* mutex = held; mutex; mutex = mutex->nextHeld) {
    if (const tTask* waiter = mutex->waiters.First()) wanted = std::max(wanted, waiter->priority);
  }
  if (wanted == priority) return;
  if (state == Ready) ready.Remove(this);
  priority = wanted;
  if (state == Ready) ready.Insert(this);
  Reconsider();
}

bool tTask::MayLock(tLockRank rank) const {
  for (const tMutex* mutex = held; mutex; mutex = mutex->nextHeld) {
    if (rank != tLockRank::None && mutex->rank > rank) return false;
  }
  return true;
}

void tTask::Hold(tMutex& mutex) { mutex.nextHeld = std::exchange(held, &mutex); }

void tTask::LetGo(tMutex& mutex) {
  tMutex** place = &held;
  while (*place != &mutex) place = &(*place)->nextHeld;
  *place = std::exchange(mutex.nextHeld, nullptr);
  UpdatePriority();
}

tTask* CreateTask(int priority, const char* name, std::function<void()> entry) {
  auto* task = new tTask(priority, name, std::move(entry));
  {
    tKernelLock lock;
    if (scheduler::Tasks().empty()) kernel_lock::onSafePoint = SafePoint;
    scheduler::Tasks().push_back(task);
  }
  std::thread(ThreadStart, task).detach();
  return task;
}

void StartTask(tTask* task) {
  tKernelLock lock;
  scheduler::MakeReady(task);
}

tTask* CurrentTask() { return self; }

const char* TaskName(const tTask* task) { return task->name.c_str(); }

void TaskSleep(int ms) {
  if (ms < 100) return KernelSafePoint();
  tKernelLock lock;
  self->sleepTicks = ms / 100;
  scheduler::Block(tTask::Sleeping);
}

void TaskStartPriorityBoost(int priority, int ms) {
  if (priority == self->basePriority) return;
  tKernelLock lock;
  self->boostTicks = ms == -1 ? 0 : std::max(1, (ms + 1) / 100);
  self->SetOwnPriority(priority);
}

void TaskEndPriorityBoost() {
  tKernelLock lock;
  self->boostTicks = 0;
  self->SetOwnPriority(self->basePriority);
}

tLongestRun TakeLongestRun() {
  tKernelLock lock;
  measuring = true;
  Reconsider();
  return std::exchange(longestRun, {});
}

void StopMeasuringRuns() {
  tKernelLock lock;
  measuring = false;
  Reconsider();
}
