#pragma once

#include <cstdint>

#include "storage/fat/fat_drive.h"
#include "storage/fat/fat_error.h"

/** A file that somebody opened: how he may use it, and where in it he is. */
struct tFatFile {
  tFatNodeRef node;
  uint32_t flags = 0;  // as given to FatOpen
  uint32_t position = 0;
  bool isChanged = false;  // the folder's record of the file is out of date
  bool hasSpareClusters =
      false;               // a write that failed may have left more clusters than the size needs
  bool isIdle = false;     // see FatSetIdle
  bool isDropped = false;  // the file is gone; its handle goes to nobody else until it is closed

  bool IsOpen() const { return node != nullptr; }
  void Drop() {
    node = nullptr;
    isDropped = true;
  }
  uint32_t Size() const { return node->record.Size(); }

  /** Stops at the end of the file; `done` is what was read. */
  tFatError Read(uint8_t* out, uint32_t count, uint32_t& done);
  /** All or nothing: the position and the size stay when it fails. */
  tFatError Write(const uint8_t* data, uint32_t count);
  /** Makes the folder tell of the file as it is now. */
  tFatError Flush(tFatStamp now);
  /** Cuts the file; the position moves to its new end. */
  tFatError Shrink(uint32_t size, tFatStamp now);
  /** Adds `clusters` whole clusters from one free run to the size, without writing them. Nothing
   *  changes and `added` is 0 when there is no such run. */
  tFatError Preallocate(uint32_t clusters, tFatTable::tFit fit, tFatStamp now, uint32_t& added);

 private:
  tFatError WriteAll(const uint8_t* data, uint32_t count);
  tFatError Extend(uint32_t clusters);
  bool KeepClustersFor(uint32_t size);
  tFatError WriteRecord(tFatStamp now);
};
