#pragma once

#include <cstdint>
#include <list>
#include <unordered_map>

#include "core/ref.h"
#include "storage/devices/nand_device.h"

/** Blocks of files and flash devices that were read lately. They lie on the device heap, as much of
 *  it as others leave free: when the heap has run out, it asks for them back. */
class tCache : public tSectorMemory {
 public:
  static constexpr int kBlockSize = 512;
  using tBlock = tRefArray<uint8_t>;  // its bytes never change

  /** Null when the block is not there. */
  tBlock Find(int32_t file, int32_t block);
  void Add(int32_t file, int32_t block, const tBlock& bytes);
  /** The bytes from `offset` on have changed. */
  void Forget(int32_t file, int32_t offset, int32_t length);
  void Clear();
  /** Gives the oldest part back; false when there is nothing left. */
  bool FreeSomeMemory();

  // Sectors of flash devices.
  bool GetSector(int drive, uint32_t sector, uint8_t* out) override;
  void SetSector(int drive, uint32_t sector, const uint8_t* data) override;

 private:
  struct tEntry {
    uint64_t key;
    tBlock bytes;
  };
  void DropOldest() {
    places.erase(entries.back().key);
    entries.pop_back();
  }

  // Guarded by the kernel lock: the heap may ask at any moment.
  std::list<tEntry> entries;  // the one used last in front
  std::unordered_map<uint64_t, std::list<tEntry>::iterator> places;
};

/** The one that all drives share. */
tCache& BlockCache();
