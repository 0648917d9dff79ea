#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <utility>

#include "core/text/string.h"
#include "storage/fat/fat_files.h"
#include "storage/file_info.h"

/** An open file of a memory card, closed with its owner. */
class tCardFile {
 public:
  /** Flags are a sum of tFatOpenFlags. */
  tCardFile(std::string_view path, std::uint32_t flags) : handle(FatOpen(path, flags)) {}
  ~tCardFile() { Close(); }
  tCardFile(const tCardFile&) = delete;
  tCardFile& operator=(const tCardFile&) = delete;

  bool IsOpen() const { return handle >= 0; }
  /** False when the last changes did not reach the card. */
  bool Close() { return !IsOpen() || FatClose(std::exchange(handle, -1)) == 0; }
  /** Reading goes on at the beginning. */
  std::int64_t Size() {
    const std::int64_t size = FatLseek(handle, 0, tFatSeek::End);
    FatLseek(handle, 0, tFatSeek::Start);
    return size;
  }
  /** The number of bytes read: 0 at the end, -1 on a failure. */
  int Read(std::span<std::uint8_t> bytes) {
    return FatRead(handle, bytes.data(), static_cast<std::int32_t>(bytes.size()));
  }
  bool Write(std::span<const std::uint8_t> bytes) {
    const auto count = static_cast<std::int32_t>(bytes.size());
    return FatWrite(handle, bytes.data(), count) == count;
  }

 private:
  int handle;
};

/** "A:\Data.usr". Drives count from 0. */
std::string CardPath(int drive, const tString& name);

/** Where a file lies that the card's list has, folders and all. Empty when it is gone. */
std::string CardPathOf(std::int32_t fileId);

/** Writes a whole file in place of one that has the name, and has it listed. When it is not Done the
 *  card is as before: Full without room for the file, Failed otherwise. */
[[nodiscard]] tVolumeResult ReplaceCardFile(std::string_view path,
                                            std::span<const std::uint8_t> bytes,
                                            const tDateTime& written);
