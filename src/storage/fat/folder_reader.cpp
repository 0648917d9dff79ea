#include "storage/fat/folder_reader.h"

#include <algorithm>

#include "storage/fat/fat_drive.h"
#include "storage/fat/fat_folder.h"

bool tFolderReader::Next(tFatItem& item) {
  for (;; index++) {
    if (!sector || index % tFatFolder::kRecordsPerSector == 0) {
      const auto place = tFatFolder(folder).Place(index, failed);
      if (!place) return false;
      sector = folder.drive->Sectors().ReadKept(place->sector);
      if (!sector) failed = true;
      if (!sector) return false;
    }
    const uint8_t* record = &(*sector)[index % tFatFolder::kRecordsPerSector * tFatRecord::kSize];
    if (record[0] == kRecordEnd) return false;
    if (record[0] == kRecordDeleted) {
      longName.Clear();
    } else if ((record[11] & 0x3F) == kFatLongName) {
      longName.Add(record);
    } else {
      std::copy_n(record, item.record.bytes.size(), item.record.bytes.begin());
      item.longName = longName.NameFor(record);
      item.nameRecords = item.longName.empty() ? 0 : longName.Records();
      item.index = index++;
      longName.Clear();
      return true;
    }
  }
}
