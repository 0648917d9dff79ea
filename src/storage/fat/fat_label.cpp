#include "storage/fat/fat_label.h"

#include <algorithm>

#include "storage/fat/fat_drive.h"
#include "storage/fat/fat_folder.h"

namespace {

constexpr tShortName kNoLabel = {' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' '};
/** What the boot sector of a card without a label says. */
constexpr tShortName kUnnamed = {'N', 'O', ' ', 'N', 'A', 'M', 'E', ' ', ' ', ' ', ' '};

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
  tFatFolder root(*drive.Root());
  tFatItem item;
  tFolderReader reader(*drive.Root());
  bool found = false;
  while (!found && reader.Next(item)) found = item.record.IsLabel();
  if (reader.HasFailed()) return kFatNoSpace;

  bool done = true;
  drive.FolderNames().clear();
  if (label == kNoLabel) {
    done = !found || root.Remove(item);
  } else {
    tFatRecord record;
    record.SetAttributes(kFatLabel);
    if (found) {
      record = item.record;
      record.SetAttributes(kFatLabel | kFatArchive);
    } else if (const tFatError error = root.FindRoom(1, item.index)) {
      return error;
    }
    record.SetName(label);
    record.SetStamp(now);
    done = root.WriteRecords(item.index, {record});
  }
  // PCs complain about a card that is named otherwise in its boot sector.
  return done && WriteBootLabel(drive, label == kNoLabel ? kUnnamed : label) && drive.Flush()
             ? kFatOk
             : kFatNoSpace;
}
