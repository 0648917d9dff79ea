#include "storage/fat/fat_label.h"

#include <algorithm>

#include "storage/fat/fat_drive.h"
#include "storage/fat/fat_folder.h"

namespace {

bool WriteBootLabel(tFatDrive& drive, const tShortName& label) {
  const bool isFat32 = drive.Layout().type == tFatType::Fat32;
  const uint32_t extension = isFat32 ? 66 : 38;  // a mark, the serial number and the label
  tFatSectors::tSector boot;
  if (!drive.Sectors().Read(0, 1, boot.data())) return false;
  if (boot[extension] != 0x29) return true;  // old cards have no label there
  const auto backup = LoadLittle<uint16_t>(&boot[50]);
  std::copy(label.begin(), label.end(), &boot[extension + 5]);
  if (isFat32 && backup && backup < drive.Layout().reservedSectors &&
      !drive.Sectors().Write(backup, 1, boot.data()))
    return false;
  return drive.Sectors().Write(0, 1, boot.data());
}

}  // namespace

tFatError SetFatLabel(tFatDrive& drive, const tShortName& label, tFatStamp now) {
  tFatRecord record;
  record.SetAttributes(kFatLabel);
  tFatFolder root(*drive.Root());
  tFatItem item;
  tFolderReader reader(*drive.Root());
  bool found = false;
  while (!found && reader.Next(item)) found = item.record.IsLabel();
  if (reader.HasFailed()) return kFatNoSpace;
  if (found) {
    record = item.record;
    record.SetAttributes(kFatLabel | kFatArchive);
  }
  record.SetName(label);
  record.SetStamp(now);
  if (!found) {
    if (const tFatError error = root.FindRoom(1, item.index)) return error;
  }
  drive.FolderNames().clear();
  // PCs complain about a card that is named otherwise in its boot sector.
  return root.WriteRecords(item.index, {record}) && WriteBootLabel(drive, label) && drive.Flush()
             ? kFatOk
             : kFatNoSpace;
}
