#include "storage/file_system_lock.h"

#include <mutex>

namespace {
std::recursive_mutex fileSystemLock;
}

void LockFileSystem() { fileSystemLock.lock(); }
void UnlockFileSystem() { fileSystemLock.unlock(); }
