#pragma once

#include <array>

#include "storage/devices/sector_device.h"

/** Memory for sectors that were read lately, lent to the flash devices by its owner. */
class tSectorMemory {
 public:
  virtual ~tSectorMemory() = default;
  /** False when the sector is not there. */
  virtual bool GetSector(int drive, uint32_t sector, uint8_t* out) = 0;
  virtual void SetSector(int drive, uint32_t sector, const uint8_t* data) = 0;
};

/** A flash device or disk: sectors through a memory of those read lately, and more of them fetched
 *  ahead while nobody needs the device. Back ends open the medium and move the sectors. */
class tNandDevice : public tSectorDevice {
 public:
  /** `memory` may be null. */
  tNandDevice(int instance, int drive, tSectorMemory* memory);
  ~tNandDevice() override;

  bool IsMediaPresent() override { return true; }
  int32_t GetMediaId() override;
  tMediaInfo GetMediaInfo() override;
  std::vector<uint8_t> GetCardId() override { return {identity.begin(), identity.end()}; }
  void StartMedia() override { InitializeDevice(); }
  std::optional<uint32_t> PartitionOffset() const override { return partitionOffset; }
  uint32_t GetSectorCount() override { return sectorCount; }
  int GetMaxReadSectors() override { return 256; }
  int GetMaxWriteSectors() override { return 256; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override;
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override;

  /** Makes the medium's second partition its first, and the other way round. */
  bool SwapFirstPartitions();
  /** For all flash devices; on at first. */
  static void SetReadCache(bool on) { useMemory = on; }

 protected:
  /** Opens the medium and sets where its sectors begin and how many there are. */
  virtual void InitializeDevice() = 0;
  virtual bool ReadDeviceSectors(uint32_t first, int count, uint8_t* out) = 0;
  virtual bool WriteDeviceSectors(uint32_t first, int count, const uint8_t* data) = 0;

  const int instance;
  uint32_t sectorCount = 0;
  uint32_t partitionOffset = 0;
  /** What the device tells of itself, in the layout of disks: words of two characters, the first in
   *  the upper half. Left empty by media that have nothing to tell. */
  std::array<uint8_t, 512> identity{};

 private:
  std::string IdentityText(int firstWord, int words) const;

  static bool useMemory;
  const int drive;
  tSectorMemory* const memory;
};

/** Fetches the sectors behind the last long read, ten at a time, until there are no more to fetch;
 *  false when there was nothing to do. For a task of low priority. */
bool ReadAheadStep();
/** The whole work of such a task: sleeps until a long read, then fetches. */
[[noreturn]] void RunReadAhead();
