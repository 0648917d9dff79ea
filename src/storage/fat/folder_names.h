#pragma once

#include <cstdint>
#include <vector>

#include "storage/fat/fat_names.h"

struct tFatItem;

/** Where to find which name in one folder, so that working through a long folder file by file does
 *  not read all of it again for each. Holds hashes only: what it finds has to be looked at. */
class tFolderNames {
 public:
  void Add(const tFatItem& item);
  void Remove(const tFatItem& item);

  /** The record numbers of the items that may bear the name. */
  std::vector<uint32_t> Find(const tFatName& name) const;

 private:
  struct tEntry {
    uint32_t shortHash;
    uint32_t longHash;
    uint32_t firstRecord;  // of the item, its long name included
  };
  std::vector<tEntry> entries;
};
