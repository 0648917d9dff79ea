#include "storage/file_system_lock.h"

constinit tMutex FileSystemLock(tLockRank::FileSystem);
