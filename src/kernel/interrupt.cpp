#include "core/kernel_lock.h"
#include "kernel/task.h"
#include "kernel/task_load.h"

namespace {
constinit thread_local int nesting = 0;
}  // namespace

tInterrupt::tInterrupt() {
  KernelLock();
  if (nesting++ == 0) task_load::InterruptBegins();
}

tInterrupt::~tInterrupt() {
  if (--nesting == 0) task_load::InterruptEnds();
  KernelUnlock();
}

bool InInterrupt() { return nesting > 0; }
