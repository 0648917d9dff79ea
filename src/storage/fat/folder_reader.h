#pragma once

#include "storage/fat/fat_node.h"
#include "storage/fat/fat_sectors.h"

/** What a folder holds: a file, a folder or the label of the card. */
struct tFatItem {
  tFatRecord record;
  std::string longName;      // empty when it has none
  uint32_t index = 0;        // number of its record in the folder
  uint32_t nameRecords = 0;  // records before it that hold its long name
};

/** Reads a folder from the record with the number `from` on, passing over what was deleted. The
 *  folder must not change meanwhile. */
class tFolderReader {
 public:
  explicit tFolderReader(tFatNode& folder, uint32_t from = 0) : folder(folder), index(from) {}
  /** False at the folder's end, or when it can't be read. */
  bool Next(tFatItem& item);
  bool HasFailed() const { return failed; }

 private:
  tFatNode& folder;
  uint32_t index;
  bool failed = false;
  const tFatSectors::tSector* sector = nullptr;
  tLongNameReader longName;
};
