#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "host/file.h"

/** The unit's internal flash, kept in a file of the PC: 32 sectors whose erased bytes read 0xFF.
 *  All of it is held in memory too, so that reading costs nothing and cannot fail. */
class tFlashImage {
 public:
  static constexpr int kSectorSize = 128 * 1024;
  static constexpr int kSectors = 32;
  static constexpr int kSize = kSectors * kSectorSize;
  static constexpr std::uint8_t kErased = 0xFF;

  enum class tOpened {
    Kept,
    MemoryOnly,  // no file to write to: what is written is gone with the program
    InUse,       // another running program has the file; nothing of it was read
  };

  /** Makes a missing file, and completes a short one with erased bytes. The file stays locked until
   *  the end. One that cannot be written is read all the same. */
  tOpened Open(const std::string& path);

  std::span<const std::uint8_t> Bytes() const { return bytes; }

  /** False when the flash does not read back what was written. */
  bool Write(int address, std::span<const std::uint8_t> data);
  bool Fill(int address, int count, std::uint8_t value);
  /** Returns when all that was written is safe from a power cut of the PC. Other tasks run meanwhile,
   *  and may write. */
  bool Sync();
  bool EraseSector(int address) { return Fill(address, kSectorSize, kErased); }

 private:
  host::tFile file;
  std::uint32_t writes = 0, syncedWrites = 0;
  std::vector<std::uint8_t> bytes = std::vector<std::uint8_t>(kSize, kErased);
};
