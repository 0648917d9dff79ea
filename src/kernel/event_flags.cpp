#include "kernel/event_flags.h"

#include "core/kernel_lock.h"
#include "kernel/scheduler.h"
#include "kernel/task.h"

void tEventFlags::Wait() {
  tKernelLock lock;
  if ((bits & mask) == mask) {
    bits = 0;
    return;
  }
  waiters.Insert(CurrentTask());
  scheduler::Block();
}

void tEventFlags::Set(std::uint32_t more) {
  tKernelLock lock;
  bits |= more;
  if ((bits & mask) != mask || !waiters.First()) return;
  while (tTask* task = waiters.TakeFirst()) scheduler::MakeReady(task);
  bits = 0;
}
