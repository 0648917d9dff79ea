#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>

namespace host {

/** Which file a path or an open file stands for, and whether it was touched since. */
struct tFileStatus {
  uint64_t volume = 0;  // volume and number together tell a file from every other
  uint64_t number = 0;
  int64_t size = 0;
  int64_t changedNs = 0;  // time of the last write

  bool IsSameFile(const tFileStatus& other) const {
    return volume == other.volume && number == other.number;
  }
};

/** An open file of the PC, closed with its owner. Every transfer names its own place, so there is
 *  no position to keep or to share. */
class tFile {
 public:
  enum class tAccess {
    Read,
    Write,   // reading and writing a file that exists
    Create,  // the same, and a missing file is made empty
  };

  tFile() = default;
  tFile(const std::string& path, tAccess access);
  ~tFile() { Close(); }
  tFile(tFile&& other) noexcept : handle(other.handle) { other.handle = kClosed; }
  tFile& operator=(tFile&& other) noexcept;

  bool IsOpen() const { return handle != kClosed; }
  void Close();

  std::optional<tFileStatus> Status() const;
  /** 0 for a closed file. */
  int64_t Size() const;

  /** The number of bytes read: fewer than asked at the end of the file or on an error. */
  size_t ReadAt(int64_t offset, void* out, size_t count) const;
  /** The same without waiting for the disk: only as far as the PC has the bytes in its memory. */
  size_t ReadAtOnce(int64_t offset, void* out, size_t count) const;
  bool WriteAt(int64_t offset, const void* data, size_t count);
  bool Resize(int64_t size);
  /** Returns when all that was written is safe from a power cut. */
  bool Sync();

  /** Keeps other programs that ask for the lock away until the file is closed. False when one of
   *  them holds it. */
  bool Lock();

 private:
  static constexpr int kClosed = -1;
  int handle = kClosed;
};

std::optional<tFileStatus> FileStatus(const std::string& path);

}  // namespace host
