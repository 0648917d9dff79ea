#pragma once

/** The one lock over all drives and the file system on them. Recursive: a call may be made while it
 *  is held, and holding it over several calls keeps others from coming in between. */
void LockFileSystem();
void UnlockFileSystem();

/** Holds the lock for a scope. */
class tFileSystemGuard {
 public:
  tFileSystemGuard() { LockFileSystem(); }
  ~tFileSystemGuard() { UnlockFileSystem(); }
  tFileSystemGuard(const tFileSystemGuard&) = delete;
  tFileSystemGuard& operator=(const tFileSystemGuard&) = delete;
};
