#include "host/file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <utility>

namespace host {
namespace {

tFileStatus ToStatus(const struct stat& from) {
  return {from.st_dev, from.st_ino, from.st_size,
          from.st_mtim.tv_sec * int64_t(1'000'000'000) + from.st_mtim.tv_nsec};
}

/** Repeats a transfer until all is done, since the system may stop half-way. */
template <typename tTransfer>
size_t TransferAll(size_t count, tTransfer transfer) {
  size_t done = 0;
  while (done < count) {
    const ssize_t part = transfer(done);
    if (part < 0 && errno == EINTR) continue;
    if (part <= 0) break;
    done += size_t(part);
  }
  return done;
}

}  // namespace

tFile::tFile(const std::string& path, tAccess access) {
  const int flags = access == tAccess::Read    ? O_RDONLY
                    : access == tAccess::Write ? O_RDWR
                                               : O_RDWR | O_CREAT;
  handle = open(path.c_str(), flags | O_CLOEXEC, 0666);
}

tFile& tFile::operator=(tFile&& other) noexcept {
  std::swap(handle, other.handle);
  return *this;
}

void tFile::Close() {
  if (IsOpen()) close(handle);
  handle = kClosed;
}

std::optional<tFileStatus> tFile::Status() const {
  struct stat status;
  if (!IsOpen() || fstat(handle, &status) != 0) return std::nullopt;
  return ToStatus(status);
}

int64_t tFile::Size() const {
  // Unlike the status, this also knows the size of a disk.
  return IsOpen() ? std::max<int64_t>(lseek(handle, 0, SEEK_END), 0) : 0;
}

size_t tFile::ReadAt(int64_t offset, void* out, size_t count) const {
  return TransferAll(count, [&](size_t done) {
    return pread(handle, static_cast<char*>(out) + done, count - done, offset + off_t(done));
  });
}

size_t tFile::ReadAtOnce(int64_t offset, void* out, size_t count) const {
  const iovec piece{out, count};
  return size_t(std::max<ssize_t>(preadv2(handle, &piece, 1, offset, RWF_NOWAIT), 0));
}

bool tFile::WriteAt(int64_t offset, const void* data, size_t count) {
  return TransferAll(count, [&](size_t done) {
           return pwrite(handle, static_cast<const char*>(data) + done, count - done,
                         offset + off_t(done));
         }) == count;
}

bool tFile::Resize(int64_t size) { return IsOpen() && ftruncate(handle, size) == 0; }

bool tFile::Sync() { return IsOpen() && fdatasync(handle) == 0; }

bool tFile::Lock() {
  // Some network drives know no locks, and then nobody is kept away.
  return IsOpen() && (flock(handle, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK);
}

std::optional<tFileStatus> FileStatus(const std::string& path) {
  struct stat status;
  if (stat(path.c_str(), &status) != 0) return std::nullopt;
  return ToStatus(status);
}

}  // namespace host
