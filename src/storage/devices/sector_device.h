#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "storage/devices/media_info.h"
#include "storage/volume_type.h"

/** A medium of numbered 512-byte sectors: a card in a reader, a flash chip, an image file. A volume
 *  owns one and the file system reaches the medium through it. Callers hold the file system lock.
 */
class tSectorDevice {
 public:
  static constexpr int kSectorSize = 512;

  explicit tSectorDevice(tVolumeType type) : type(type) {}
  virtual ~tSectorDevice() = default;
  tSectorDevice(const tSectorDevice&) = delete;
  tSectorDevice& operator=(const tSectorDevice&) = delete;

  tVolumeType Type() const { return type; }

  /** Called now and then while no medium is known: powers the device up and tries for one. */
  virtual void ProbeMedia() {}
  virtual bool IsMediaPresent() = 0;
  /** A number that changes when another medium is inserted; -1 when there is none to ask. */
  virtual int32_t GetMediaId() = 0;
  virtual tMediaInfo GetMediaInfo() { return {}; }
  /** The raw identification record of the medium, empty when it has none. */
  virtual std::vector<uint8_t> GetCardId() { return {}; }

  /** Makes the medium ready for transfers and learns its size; called before every mount. */
  virtual void StartMedia() {}
  /** Lets the medium rest at power-off. */
  virtual void StopMedia() {}

  /** What lies before a device that is a partition of its medium and takes none itself. */
  virtual std::optional<uint32_t> PartitionOffset() const { return std::nullopt; }
  /** 0 when there is no usable medium. */
  virtual uint32_t GetSectorCount() = 0;
  /** The medium can only be read; known once it is started. */
  virtual bool IsWriteProtected() const { return false; }
  /** The most sectors that one transfer takes. */
  virtual int GetMaxReadSectors() = 0;
  virtual int GetMaxWriteSectors() = 0;
  /** False when any of the sectors could not be read; `out` then holds nothing of use. */
  virtual bool ReadSectors(uint32_t first, int count, uint8_t* out) = 0;
  /** The number of sectors written, counted from the first; fewer than `count` is a failure. */
  virtual int WriteSectors(uint32_t first, const uint8_t* data, int count) = 0;
  /** Returns when all that was written is safe from a power cut. */
  virtual bool Sync() { return true; }

 private:
  const tVolumeType type;
};
