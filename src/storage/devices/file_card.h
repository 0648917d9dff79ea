#pragma once

#include <string>

#include "host/file.h"
#include "storage/devices/sector_device.h"

/** A memory card that is an image file of the PC. A missing file is an empty slot, and one that may
 *  not be written a write-protected card. A file that was exchanged or written by somebody else is
 *  another card, which has to be started anew. Cards end with a whole cylinder: the file grows when
 *  it is written there. */
class tFileCard : public tSectorDevice {
 public:
  /** `instance` counts the cards and places their access icon. */
  tFileCard(int instance, std::string path)
      : tSectorDevice(VolumeTypeSdCard), instance(instance), path(std::move(path)) {}

  bool IsMediaPresent() override;
  int32_t GetMediaId() override;
  void StartMedia() override;
  uint32_t GetSectorCount() override { return file.IsOpen() ? sectorCount : 0; }
  bool IsWriteProtected() const override { return isWriteProtected; }
  int GetMaxReadSectors() override { return kLongestRun; }
  int GetMaxWriteSectors() override { return kLongestRun; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override;
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override;
  bool Sync() override;

 private:
  static constexpr int kLongestRun = 256;

  bool IsAsKnown(const std::optional<host::tFileStatus>& status) const;
  bool IsOnCard(uint32_t first, int count) const { return first + int64_t(count) <= sectorCount; }

  const int instance;
  const std::string path;
  host::tFile file;         // closed while no card is started
  host::tFileStatus known;  // when the card was started, or right after the last write to it
  uint32_t sectorCount = 0;
  bool isWriteProtected = false;
  int32_t cards = 0;  // that were started so far
};
