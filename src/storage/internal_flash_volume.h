#pragma once

#include <vector>

#include "host/file.h"
#include "storage/volume.h"

/** The unit's own flash memory, whose regions look like files. A new one takes its region only when
 *  it has come as a whole. */
class tInternalFlashVolume : public tVolume {
 public:
  /** Who updates the unit's programs has to know it. */
  static constexpr uint32_t kUnlockNumber = 0x46A3C95E;

  tInternalFlashVolume(int instance, int drive)
      : tVolume(VolumeTypeInternalFlash, drive), instance(instance) {}

  void Mount() override;
  tString GetLabel() override { return "Internal Flash"; }
  bool UnlockWrites(uint32_t number) override;
  tVolumeResult CreateFile(const tNewFile& wanted, int32_t& fileId) override;
  bool CloseWriting(tStoredFile& file) override;
  bool Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;
  bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) override;

 private:
  const int instance;
  host::tFile flash;
  bool locked = true;
  std::vector<uint8_t> incoming;  // one file at a time
  int32_t announced = 0;          // its size
};
