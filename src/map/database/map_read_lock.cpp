#include "map/database/map_read_lock.h"

#include <mutex>
#include <utility>

void tMapReadLock::EnterRead() {
  const std::lock_guard lock(guard);
  ++readers;
}

void tMapReadLock::LeaveRead() {
  const std::lock_guard lock(guard);
  if (--readers == 0 && std::exchange(isWriterWaiting, false)) drained.Set(1);
}

void tMapReadLock::EnterWrite() {
  guard.Lock();
  while (readers > 0) {
    isWriterWaiting = true;
    guard.Unlock();
    drained.Wait();
    guard.Lock();
  }
}

tMapReadLock& MapReadLock() {
  static tMapReadLock& lock = *new tMapReadLock;
  return lock;
}
