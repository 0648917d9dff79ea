#include "kernel/static_guard.h"

namespace {
constinit thread_local int guardsHeld = 0;
}  // namespace

bool IsInitialisingStatic() { return guardsHeld > 0; }

// The linker leads the compiler's calls around each initialiser through these (folder.cmake).
extern "C" {

int __real___cxa_guard_acquire(void* guard);
void __real___cxa_guard_release(void* guard);
void __real___cxa_guard_abort(void* guard);

int __wrap___cxa_guard_acquire(void* guard) {
  const int isFirst = __real___cxa_guard_acquire(guard);
  if (isFirst) ++guardsHeld;
  return isFirst;
}

void __wrap___cxa_guard_release(void* guard) {
  __real___cxa_guard_release(guard);
  --guardsHeld;
}

void __wrap___cxa_guard_abort(void* guard) {
  __real___cxa_guard_abort(guard);
  --guardsHeld;
}
}
