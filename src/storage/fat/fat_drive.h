#pragma once

#include <compare>
#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "storage/fat/cluster_chain.h"
#include "storage/fat/fat_error.h"
#include "storage/fat/fat_layout.h"
#include "storage/fat/fat_record.h"
#include "storage/fat/fat_sectors.h"
#include "storage/fat/fat_table.h"
#include "storage/fat/folder_names.h"

class tFatDrive;

/** Where a record lies on the card. */
struct tRecordPlace {
  uint32_t sector = 0;
  uint32_t offset = 0;  // bytes within it
  auto operator<=>(const tRecordPlace&) const = default;
};

/** A file or folder in use. All who use the same one share its node, so that each sees at once what
 *  the others did to it. */
struct tFatNode {
  tFatDrive* drive = nullptr;        // null once the drive is gone: the node is of no use any more
  std::shared_ptr<tFatNode> parent;  // null for the root folder
  tRecordPlace place;
  tFatRecord record;
  tClusterChain chain;

  bool IsRoot() const { return !parent; }
  bool IsFolder() const { return IsRoot() || record.IsFolder(); }
};
using tFatNodeRef = std::shared_ptr<tFatNode>;

/** What a folder holds: a file, a folder or the label of the card. */
struct tFatItem {
  tFatRecord record;
  std::string longName;      // 8-bit; empty when it has none
  uint32_t index = 0;        // number of its record in the folder
  uint32_t nameRecords = 0;  // records before it that hold its long name
};

/** One drive of the file system and, once mounted, the volume on it. */
class tFatDrive {
 public:
  /** The device that the drive stands on from now on, or null. What was mounted is dropped. */
  void Attach(tSectorDevice* device);
  tSectorDevice* Device() const { return sectors.Device(); }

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

  /** Looks a name up; `item` stays empty when the folder doesn't hold it. */
  tFatError Find(tFatNode& folder, const tFatName& name, std::optional<tFatItem>& item);
  /** The shared node of an item of `folder`. */
  tFatNodeRef Open(const tFatNodeRef& folder, const tFatItem& item);
  /** The node of an item that somebody else has in use, or null. */
  tFatNodeRef InUse(tFatNode& folder, const tFatItem& item);

  /** Writes a node's record back to its folder. */
  bool Update(tFatNode& node);

  /** Where the record with this number lies; nothing behind the folder's end or on a failure, which
   *  `failed` tells apart. */
  std::optional<tRecordPlace> Place(tFatNode& folder, uint32_t index, bool& failed);

  /** Puts a new item into a folder that has none of this name: `record` with `name`'s short name
   * and, when asked for, the long one. kFatNoSpace when the folder or the card is full. */
  tFatError Create(const tFatNodeRef& folder, const tFatName& name, bool withLongName,
                   tFatRecord record, tFatItem& created);
  /** Takes an item out of its folder. Its clusters stay as they are. */
  bool Remove(tFatNode& folder, const tFatItem& item);

  /** Names the card. */
  tFatError SetLabel(const tShortName& label, tFatStamp now);

 private:
  struct tVolume {
    tVolume(tFatSectors& sectors, const tFatLayout& layout)
        : layout(layout), table(sectors, this->layout) {}
    const tFatLayout layout;
    tFatTable table;
    tFatNodeRef root;
    std::vector<std::weak_ptr<tFatNode>> nodes;
    std::map<tRecordPlace, tFolderNames> names;  // of the folders used lately, by their own record
  };

  tFolderNames* Names(tFatNode& folder);
  bool ChooseShortName(tFatNode& folder, const tFatName& name, tShortName& chosen);
  tFatNodeRef FindNode(tRecordPlace place);
  bool WriteBootLabel(const tShortName& label);
  bool Grow(tFatNode& folder);
  tFatError FindRoom(tFatNode& folder, uint32_t records, uint32_t& first);
  bool WriteRecords(tFatNode& folder, uint32_t first, const std::vector<tFatRecord>& records);

  tFatSectors sectors;
  std::unique_ptr<tVolume> volume;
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
