#include "core/kernel_lock.h"

#include <mutex>

namespace kernel_lock {
std::atomic<bool> giveWay{false};
void (*onSafePoint)() = [] {};
}  // namespace kernel_lock

namespace {
// Never destroyed: host threads may still leave the lock while the process ends.
std::mutex& HostLock() {
  static auto& lock = *new std::mutex;
  return lock;
}
constinit thread_local int depth = 0;
}  // namespace

void KernelLock() {
  if (depth++ == 0) HostLock().lock();
}

void KernelUnlock() {
  if (--depth > 0) return;
  HostLock().unlock();
  KernelSafePoint();
}

bool HoldsKernelLock() { return depth > 0; }

void kernel_lock::LeaveQuietly() {
  --depth;
  HostLock().unlock();
}

int kernel_lock::Depth() { return depth; }
