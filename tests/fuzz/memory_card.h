#pragma once

#include <algorithm>
#include <vector>

#include "storage/devices/sector_device.h"

class tMemoryCard : public tSectorDevice {
 public:
  explicit tMemoryCard(std::vector<uint8_t> bytes)
      : tSectorDevice(VolumeTypeSdCard), bytes(std::move(bytes)) {}
  bool IsMediaPresent() override { return true; }
  int32_t GetMediaId() override { return 1; }
  uint32_t GetSectorCount() override { return uint32_t(bytes.size() / kSectorSize); }
  int GetMaxReadSectors() override { return 64; }
  int GetMaxWriteSectors() override { return 64; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override {
    std::copy_n(bytes.begin() + first * kSectorSize, count * kSectorSize, out);
    return true;
  }
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override {
    std::copy_n(data, count * kSectorSize, bytes.begin() + first * kSectorSize);
    return count;
  }
  std::vector<uint8_t> bytes;
};
