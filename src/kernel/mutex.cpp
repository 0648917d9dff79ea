#include "kernel/mutex.h"

#include "core/assert_failed.h"
#include "core/kernel_lock.h"
#include "kernel/scheduler.h"
#include "kernel/task.h"

namespace {
/** Threads that are no tasks hold mutexes in a name of their own. */
tTask& Self() {
  if (tTask* task = CurrentTask()) return *task;
  thread_local tTask guest(0, "IRQ", {});
  return guest;
}
}  // namespace

tMutex::~tMutex() { STOP_UNLESS(!waiters.First(), "a mutex ends while a task waits for it"); }

void tMutex::Lock() {
  tKernelLock lock;
  tTask& self = Self();
  STOP_UNLESS(owner == &self || self.MayLock(rank), "mutexes taken in the wrong order");
  if (TryLock()) return;
  STOP_UNLESS(CurrentTask(), "an interrupt waits for a mutex");
  waiters.Insert(&self);
  owner->UpdatePriority();
  scheduler::Block();  // Unlock hands it over
}

bool tMutex::TryLock() {
  tKernelLock lock;
  tTask& self = Self();
  if (owner && owner != &self) return false;
  if (nesting++ == 0) {
    owner = &self;
    self.Hold(*this);
  }
  return true;
}

void tMutex::Unlock() {
  tKernelLock lock;
  STOP_UNLESS(owner == &Self(), "a mutex unlocked by a task that does not hold it");
  if (--nesting > 0) return;
  tTask* last = owner;
  owner = waiters.TakeFirst();
  last->LetGo(*this);
  if (!owner) return;
  nesting = 1;
  owner->Hold(*this);
  owner->UpdatePriority();
  scheduler::MakeReady(owner);
}

bool tMutex::IsMine() const {
  tKernelLock lock;
  return owner == &Self();
}
