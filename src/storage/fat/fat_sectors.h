#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "storage/fat/fat_layout.h"

class tSectorDevice;

/** The sectors of one volume on its device. After a failed transfer every further one fails too,
 *  until the device is attached anew: a card that drops out must not be half-written. */
class tFatSectors {
 public:
  using tSector = std::array<uint8_t, 512>;

  /** Null takes the device away. */
  void Attach(tSectorDevice* newDevice);
  tSectorDevice* Device() const { return device; }
  bool HasFailed() const { return failed; }
  /** Whether anything was written since the partition was set. */
  bool HasWritten() const { return written; }

  /** The stretch that transfers are bound to, and from which their sectors count. */
  void SetPartition(tFatPartition newPartition);

  bool Read(uint32_t first, uint32_t count, uint8_t* out);
  bool Write(uint32_t first, uint32_t count, const uint8_t* data);
  bool WriteZeros(uint32_t first, uint32_t count);

  /** A sector of a folder, from memory when it was used lately; null when it can't be read. Stays
   *  valid until the next call. */
  const tSector* ReadKept(uint32_t number);
  /** Writes a sector of a folder to the device at once and keeps it. */
  bool WriteKept(uint32_t number, const tSector& data);

 private:
  struct tKept {
    uint32_t number = kNone;
    tSector data;
  };
  static constexpr uint32_t kNone = UINT32_MAX;
  /** Neighbouring sectors never push each other out; a folder of 2,000 long names takes 400. */
  static constexpr uint32_t kKeptSectors = 1024;

  tKept& Place(uint32_t number);
  void Forget(uint32_t first, uint32_t count);
  bool IsInside(uint32_t first, uint32_t count) const;

  tSectorDevice* device = nullptr;
  bool failed = false;
  bool written = false;
  tFatPartition partition;
  std::vector<tKept> kept;
};
