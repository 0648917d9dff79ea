#pragma once

#include "kernel/mutex.h"

/** The one lock over all drives and the file system on them. */
extern tMutex FileSystemLock;

/** Holds it for a scope. Others may not come in between several calls that are made in one. */
class tFileSystemGuard {
 public:
  tFileSystemGuard() { FileSystemLock.Lock(); }
  ~tFileSystemGuard() { FileSystemLock.Unlock(); }
  tFileSystemGuard(const tFileSystemGuard&) = delete;
  tFileSystemGuard& operator=(const tFileSystemGuard&) = delete;
};
