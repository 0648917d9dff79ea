#pragma once

#include <map>
#include <memory>
#include <vector>

#include "storage/fat/fat_error.h"
#include "storage/fat/fat_layout.h"
#include "storage/fat/fat_node.h"
#include "storage/fat/fat_sectors.h"
#include "storage/fat/fat_table.h"
#include "storage/fat/folder_names.h"
#include "storage/fat/folder_reader.h"

/** One drive of the file system and, once mounted, the volume on it. */
class tFatDrive {
 public:
  /** The device that the drive stands on from now on, or null. What was mounted is dropped. */
  void Attach(tSectorDevice* device);
  tSectorDevice* Device() const { return sectors.Device(); }
  bool HasFailed() const { return sectors.HasFailed(); }
  bool IsWriteProtected() const;

  tFatError Mount();
  bool IsMounted() const { return volume != nullptr; }
  /** Forgets the volume. Nothing is written; its nodes lose their drive. */
  void Drop();

  // All that follows needs a mounted volume.

  const tFatLayout& Layout() const { return volume->layout; }
  tFatTable& Table() const { return volume->table; }
  tFatSectors& Sectors() { return sectors; }
  const tFatNodeRef& Root() const { return volume->root; }
  bool Flush() { return volume->table.Flush(); }
  /** Returns when all that was written is safe from a power cut. */
  bool Sync();

  /** The shared node of an item of `folder`. */
  tFatNodeRef Open(const tFatNodeRef& folder, const tFatItem& item);
  /** The node of an item that somebody else has in use, or null. */
  tFatNodeRef InUse(tFatNode& folder, const tFatItem& item);

  /** Writes a node's record back to its folder. */
  bool Update(tFatNode& node);

  /** Names of the folders used lately, by the places of their own records. */
  std::map<tRecordPlace, tFolderNames>& FolderNames() { return volume->names; }

 private:
  struct tVolume {
    tVolume(tFatSectors& sectors, const tFatLayout& layout)
        : layout(layout), table(sectors, this->layout) {}
    const tFatLayout layout;
    tFatTable table;
    tFatNodeRef root;
    std::vector<std::weak_ptr<tFatNode>> nodes;
    std::map<tRecordPlace, tFolderNames> names;
  };

  tFatNodeRef FindNode(tRecordPlace place);

  tFatSectors sectors;
  std::unique_ptr<tVolume> volume;
};
