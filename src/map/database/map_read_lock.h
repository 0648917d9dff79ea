#pragma once

#include "kernel/event_flags.h"
#include "kernel/mutex.h"

/** Lets any number of tasks read the catalogue of the maps and all that it holds, while a rescan waits
 *  for them and keeps new ones out. A reader may enter again, and the writer may read.
 *
 *  Whoever needs the mutex of a view's slot too takes that first. */
class tMapReadLock {
 public:
  void EnterRead();
  void LeaveRead();
  void EnterWrite();
  void LeaveWrite() { guard.Unlock(); }

 private:
  tMutex guard{tLockRank::MapRead};
  int readers = 0;
  bool isWriterWaiting = false;
  tEventFlags drained{1};
};

tMapReadLock& MapReadLock();

class [[nodiscard]] tMapReadGuard {
 public:
  tMapReadGuard() { MapReadLock().EnterRead(); }
  ~tMapReadGuard() { MapReadLock().LeaveRead(); }
  tMapReadGuard(const tMapReadGuard&) = delete;
  tMapReadGuard& operator=(const tMapReadGuard&) = delete;
};
