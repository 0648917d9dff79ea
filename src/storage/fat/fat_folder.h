#pragma once

#include <optional>
#include <vector>

#include "storage/fat/fat_error.h"
#include "storage/fat/fat_names.h"
#include "storage/fat/folder_names.h"
#include "storage/fat/folder_reader.h"

/** What can be done with the items of one folder. A passing view of its node, whose drive must be
 *  mounted. */
class tFatFolder {
 public:
  static constexpr uint32_t kRecordsPerSector = 512 / tFatRecord::kSize;

  explicit tFatFolder(tFatNode& folder);

  /** Looks a name up; `item` stays empty when the folder doesn't hold it. */
  tFatError Find(const tFatName& name, std::optional<tFatItem>& item);
  /** Puts in a new item when none has this name: `record` with `name`'s short name and, when asked
   *  for or needed, the long one. kFatNoSpace when the folder or the card is full. */
  tFatError Create(const tFatName& name, bool withLongName, tFatRecord record, tFatItem& created);
  /** Takes an item out. Its clusters stay as they are. */
  bool Remove(const tFatItem& item);

  /** Where the record with this number lies; nothing behind the folder's end or on a failure, which
   *  `failed` tells apart. */
  std::optional<tRecordPlace> Place(uint32_t index, bool& failed);
  /** The first of `records` free neighbours, for which the folder may grow. */
  tFatError FindRoom(uint32_t records, uint32_t& first);
  bool WriteRecords(uint32_t first, const std::vector<tFatRecord>& records);

 private:
  tFolderNames* Names();
  bool ChooseShortName(const tFatName& name, tShortName& chosen);
  bool Grow();

  tFatNode& folder;
  tFatDrive& drive;
};
