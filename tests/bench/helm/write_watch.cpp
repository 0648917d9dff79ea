#include "bench/helm/write_watch.h"

#include <sys/stat.h>

#include <cerrno>

#include "storage/datastore/flash_image.h"

namespace {

std::function<bool(const tFileWrite&)> mayWrite;

}  // namespace

void WatchWrites(std::function<bool(const tFileWrite&)> watcher) { mayWrite = std::move(watcher); }

// The linker puts this in the place of the C library's.
extern "C" ssize_t __real_pwrite(int file, const void* data, size_t count, off_t offset);
extern "C" ssize_t __wrap_pwrite(int file, const void* data, size_t count, off_t offset) {
  constexpr off_t kPage = 4096;  // the PC looks for a signal between two of them
  const auto begin = [=] {
    const off_t end = (offset + static_cast<off_t>(count / 2)) / kPage * kPage;
    if (end > offset) __real_pwrite(file, data, static_cast<size_t>(end - offset), offset);
  };
  struct stat status;
  if (mayWrite && fstat(file, &status) == 0 &&
      !mayWrite({status.st_size > tFlashImage::kSize, count, begin})) {
    errno = EIO;
    return -1;
  }
  return __real_pwrite(file, data, count, offset);
}
