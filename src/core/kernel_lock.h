#pragma once

#include <atomic>

/** The kernel lock stands for the instrument's disabled interrupts: one recursive lock around every
 *  list, queue and count that tasks and interrupts share. Hold it for list work only, never over a
 *  host call that may block (kernel/host_wait.h), and never while waiting.
 *
 *  FUNCTION-LOCAL STATICS. A task does not give way while it initialises one, since the next task
 *  to come there would stop the unit for good. So such an initialiser is short and waits for
 *  nothing: no mutex, mail or sleep. Debug builds stop at one that does. */
void KernelLock();
/** Leaving the outermost level is a safe point: a more urgent task may run before this returns. */
void KernelUnlock();
/** True when the calling thread is inside the lock. */
bool HoldsKernelLock();

namespace kernel_lock {
/** Set when the running task should give way. The kernel owns it; others only read it. */
extern std::atomic<bool> giveWay;
/** What the kernel does at a safe point of the running task while `giveWay` is set. */
extern void (*onSafePoint)();
/** Leaves the outermost level without a safe point: for the kernel's own switch of tasks. */
void LeaveQuietly();
/** Levels that the calling thread holds. */
int Depth();
}  // namespace kernel_lock

/** Long loops call this for every row, record or tile, so that no task holds the others up for more
 *  than 5 ms. Costs one relaxed load, and does nothing with the kernel lock held. */
inline void KernelSafePoint() {
  if (kernel_lock::giveWay.load(std::memory_order_relaxed)) kernel_lock::onSafePoint();
}

class tKernelLock {
 public:
  tKernelLock() { KernelLock(); }
  ~tKernelLock() { KernelUnlock(); }
  tKernelLock(const tKernelLock&) = delete;
  tKernelLock& operator=(const tKernelLock&) = delete;
};
