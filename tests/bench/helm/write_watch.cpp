#include "bench/helm/write_watch.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <mutex>
#include <set>
#include <vector>

#include "storage/datastore/flash_image.h"

namespace {

constexpr off_t kPage = 4096;
std::function<bool(const tFileWrite&)> mayWrite;

/** The file of the user's data as it is on the PC's disk, and the pages that are newer in memory. */
struct tDisk {
  std::mutex mutex;  // a sync lets other tasks write
  int file = -1;
  std::vector<char> bytes = std::vector<char>(tFlashImage::kSize);
  std::set<off_t> newer;

  void TakeAll() {
    newer.clear();
    if (pread(file, bytes.data(), bytes.size(), 0) < 0) std::abort();
  }
} disk;

void NoteWrite(int file, size_t count, off_t offset) {
  const std::lock_guard lock(disk.mutex);
  if (disk.file < 0) {
    disk.file = file;
    disk.TakeAll();
  }
  const off_t end = offset + static_cast<off_t>(count);
  for (off_t page = offset / kPage * kPage; page < end; page += kPage) disk.newer.insert(page);
}

}  // namespace

void WatchWrites(std::function<bool(const tFileWrite&)> watcher) { mayWrite = std::move(watcher); }

// The linker puts these in the place of the C library's.
extern "C" ssize_t __real_pwrite(int file, const void* data, size_t count, off_t offset);
extern "C" int __real_fdatasync(int file);
extern "C" ssize_t __wrap_pwrite(int file, const void* data, size_t count, off_t offset) {
  const auto begin = [=] {  // the PC looks for a signal between two pages
    const off_t end = (offset + static_cast<off_t>(count / 2)) / kPage * kPage;
    if (end > offset) __real_pwrite(file, data, static_cast<size_t>(end - offset), offset);
  };
  struct stat status;
  if (mayWrite && fstat(file, &status) == 0) {
    if (status.st_size == tFlashImage::kSize) NoteWrite(file, count, offset);
    if (!mayWrite({status.st_size > tFlashImage::kSize, count, begin})) {
      errno = EIO;
      return -1;
    }
  }
  return __real_pwrite(file, data, count, offset);
}

extern "C" int __wrap_fdatasync(int file) {
  if (mayWrite && file == disk.file) {
    const std::lock_guard lock(disk.mutex);
    disk.TakeAll();
  }
  return __real_fdatasync(file);
}

void CutPower(int percentWritten) {
  const std::lock_guard lock(disk.mutex);
  auto written = disk.newer.size() * static_cast<std::size_t>(percentWritten) / 100;
  for (const off_t page : disk.newer) {
    if (written > 0) {
      --written;
    } else if (__real_pwrite(disk.file, &disk.bytes[page], kPage, page) != kPage) {
      std::abort();
    }
  }
}
