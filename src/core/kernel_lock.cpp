#include "core/kernel_lock.h"

#include <cassert>

#include "host/thread.h"

namespace kernel_lock {
std::atomic<bool> giveWay{false};
void (*onSafePoint)() = [] {};
}  // namespace kernel_lock

// Taken some hundred thousand times a second, nearly always without a rival: one atomic step in and
// one out, and the PC is asked only when somebody has to wait.
namespace {
enum { Free, Held, WaitedFor };
constinit std::atomic<int> state{Free};
constinit thread_local int depth = 0;

void WaitForLock() {
  while (state.exchange(WaitedFor, std::memory_order_acquire) != Free) {
    host::SleepWhile(state, WaitedFor);
  }
}
}  // namespace

void KernelLock() {
  if (depth++ > 0) return;
  int free = Free;
  if (!state.compare_exchange_strong(free, Held, std::memory_order_acquire)) WaitForLock();
}

void kernel_lock::LeaveQuietly() {
  assert(depth == 1);
  depth = 0;
  if (state.exchange(Free, std::memory_order_release) == WaitedFor) host::WakeSleeper(state);
}

void KernelUnlock() {
  if (depth > 1) {
    --depth;
    return;
  }
  kernel_lock::LeaveQuietly();
  KernelSafePoint();
}

bool HoldsKernelLock() { return depth > 0; }

int kernel_lock::Depth() { return depth; }
