#pragma once

#include <string>

#include "host/file.h"
#include "storage/devices/sector_device.h"

/** A card straight over an image file, without a card driver in between. */
class tImageDevice : public tSectorDevice {
 public:
  explicit tImageDevice(const std::string& path, tVolumeType type = VolumeTypeSdCard)
      : tSectorDevice(type), file(path, host::tFile::tAccess::Write) {}

  bool IsMediaPresent() override { return file.IsOpen(); }
  int32_t GetMediaId() override { return 1; }
  uint32_t GetSectorCount() override { return uint32_t(file.Size() / kSectorSize); }
  int GetMaxReadSectors() override { return 256; }
  int GetMaxWriteSectors() override { return 256; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override {
    reads++;
    const size_t bytes = size_t(count) * kSectorSize;
    return !pulled && file.ReadAt(int64_t(first) * kSectorSize, out, bytes) == bytes;
  }
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override {
    if (writesLeft >= 0 && writesLeft-- == 0) pulled = true;
    const bool done =
        !pulled && file.WriteAt(int64_t(first) * kSectorSize, data, size_t(count) * kSectorSize);
    return done ? count : 0;
  }

  int reads = 0;
  int writesLeft = -1;  // before the card is pulled out; -1: it stays in
  bool pulled = false;

 private:
  host::tFile file;
};
