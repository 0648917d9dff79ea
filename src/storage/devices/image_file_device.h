#pragma once

#include <string>

#include "host/file.h"
#include "storage/devices/sector_device.h"

/** A card of 8 MB in a file next to the program, made when it is missing. It carries no FAT volume
 *  but the instrument's own block store. */
class tImageFileDevice : public tSectorDevice {
 public:
  /** `image` ends in a digit, which the instance replaces. There are three such cards at most. */
  tImageFileDevice(int instance, std::string image);

  bool IsMediaPresent() override { return instance < kCards; }
  int32_t GetMediaId() override { return 0; }
  void StartMedia() override;
  uint32_t GetSectorCount() override { return file.IsOpen() ? kSectors : 0; }
  int GetMaxReadSectors() override { return 256; }
  int GetMaxWriteSectors() override { return 256; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override;
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override;

 private:
  static constexpr int kCards = 3;
  static constexpr uint32_t kSectors = 16384;

  const int instance;
  std::string path;
  host::tFile file;
};
