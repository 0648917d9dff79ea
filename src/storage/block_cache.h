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
  /** So many blocks that were read in one piece stay one, when the first is a multiple of it. */
  static constexpr int kRunBlocks = 64;
  using tBlock = tRefArray<uint8_t>;  // one block or a run; its bytes never change

  /** The block, or the run that it lies in; null when it is not there. */
  tBlock Find(int32_t file, int32_t block);
  /** One block, or the run that begins with it. */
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
  void Drop(uint64_t key);
  void DropOldest() { Drop(entries.back().key); }

  // Guarded by the kernel lock: the heap may ask at any moment.
  std::list<tEntry> entries;  // the one used last in front
  std::unordered_map<uint64_t, std::list<tEntry>::iterator> places;
  int bytesHeld = 0;
};

/** The one that all drives share. */
tCache& BlockCache();
