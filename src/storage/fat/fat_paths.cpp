#include <algorithm>

#include "storage/devices/sector_device.h"
#include "storage/fat/fat_engine.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_folder.h"
#include "storage/file_system_lock.h"

namespace {

constexpr tShortName kThisFolder = {'.', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' '};
constexpr tShortName kParentFolder = {'.', '.', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' ', ' '};

/** The number by which a folder's ".." names its parent: 0 stands for the root folder. */
uint32_t ParentCluster(const tFatNode& parent) {
  return parent.IsRoot() ? 0 : parent.chain.First();
}

bool Locate(std::string_view path, tFatTarget& target) {
  return EndFatCall(FatEngine().Locate(path, tWildcards::Refused, target));
}

bool MayChange(const tFatDrive& drive) {
  return EndFatCall(drive.IsWriteProtected() ? kFatAccessRefused : kFatOk);
}

bool IsOpen(const tFatTarget& target) {
  tFatDrive& drive = target.Drive();
  FatEngine().DropIdle(drive.InUse(*target.folder, *target.item));
  return drive.InUse(*target.folder, *target.item) != nullptr;
}

bool MayDeleteFile(const tFatTarget& target) {
  if (!target.item) return EndFatCall(kFatNotFound);
  const tFatRecord& record = target.item->record;
  if (record.IsFolder() || record.IsLabel() || record.Attributes() & kFatReadOnly)
    return EndFatCall(kFatAccessRefused);
  return MayChange(target.Drive()) && EndFatCall(IsOpen(target) ? kFatAccessRefused : kFatOk);
}

/** Gives a file a further entry. A long name keeps the letter case; a name that loses no more than
 *  that goes without one where the folder has no room for it. */
bool CreateEntry(const tFatTarget& target, const tFatRecord& record, tFatItem& created) {
  tFatFolder folder(*target.folder);
  const bool hasCase = target.name.text != ShortNameText(target.name.shortName);
  return (hasCase && folder.Create(target.name, true, record, created) == kFatOk) ||
         folder.Create(target.name, false, record, created) == kFatOk;
}

/** A cluster with the two entries that every folder begins with; 0 when there is no room for it. */
uint32_t MakeFolderCluster(tFatDrive& drive, const tFatNode& parent, tFatStamp now) {
  const auto cluster = drive.Table().AllocateForFolder(0);
  if (!cluster || *cluster == 0) return 0;
  tFatSectors::tSector sector{};
  for (const tShortName& name : {kThisFolder, kParentFolder}) {
    tFatRecord record;
    record.SetName(name);
    record.SetAttributes(kFatFolder);
    record.SetStamp(now);
    record.SetFirstCluster(name == kThisFolder ? *cluster : ParentCluster(parent));
    std::copy(record.bytes.begin(), record.bytes.end(),
              &sector[name == kThisFolder ? 0 : tFatRecord::kSize]);
  }
  const uint32_t first = drive.Layout().ClusterSector(*cluster);
  if (drive.Sectors().WriteZeros(first, drive.Layout().sectorsPerCluster) &&
      drive.Sectors().WriteKept(first, sector))
    return *cluster;
  drive.Table().FreeChain(*cluster);
  return 0;
}

/** Takes a file or folder away with all its clusters. */
tFatError Delete(const tFatTarget& target) {
  tFatDrive& drive = target.Drive();
  const tFatNodeRef node = drive.Open(target.folder, *target.item);
  const bool done = node && tFatFolder(*target.folder).Remove(*target.item) &&
                    drive.Table().FreeChain(node->chain.First()) && drive.Flush();
  return done ? kFatOk : kFatNoSpace;
}

/** Has the entry of a file lead to the contents of another, in one write. Gives the first cluster of
 *  those that it led to before, or nothing on a failure. */
std::optional<uint32_t> TakeOver(const tFatTarget& target, const tFatNode& contents) {
  tFatDrive& drive = target.Drive();
  const tFatNodeRef node = drive.Open(target.folder, *target.item);
  if (!node) return std::nullopt;
  node->record.SetFirstCluster(contents.chain.First());
  node->record.SetSize(contents.record.Size());
  node->record.SetStamp(contents.record.Stamp());
  if (!drive.Update(*node)) return std::nullopt;
  return node->chain.First();
}

bool IsEmpty(tFatNode& folder, tFatError& error) {
  tFolderReader reader(folder);
  tFatItem item;
  while (reader.Next(item)) {
    if (item.record.Name() != kThisFolder && item.record.Name() != kParentFolder) return false;
  }
  error = reader.HasFailed() ? kFatNoSpace : kFatOk;
  return true;
}

/** A folder that moved tells its new parent in its ".." entry. */
bool SetParent(tFatNode& folder, const tFatNode& parent) {
  tFolderReader reader(folder);
  tFatItem item;
  while (reader.Next(item)) {
    if (item.record.Name() != kParentFolder) continue;
    bool failed = false;
    tFatNode entry;
    entry.place = tFatFolder(folder).Place(item.index, failed).value();
    entry.record = item.record;
    entry.record.SetFirstCluster(ParentCluster(parent));
    return folder.drive->Update(entry);
  }
  return !reader.HasFailed();
}

void FillStat(const tFatNode& node, tFatStat& stat) {
  const tFatRecord& record = node.record;
  stat.mode = record.Attributes() & kFatReadOnly ? 0x80 : 0x180;
  if (node.IsFolder())
    stat.mode += 0x4000;
  else if (!record.IsLabel())
    stat.mode += 0x8000;
  stat.size = record.Size();
  stat.blockSize = node.drive->Layout().ClusterBytes();
  stat.blocks = stat.size / 512 + (stat.size % 512 != 0);
  stat.written = record.Stamp();
  stat.drive = int(node.drive - FatEngine().drives.data());
  stat.attributes = node.IsRoot() ? 0 : record.Attributes();
}

}  // namespace

bool FatMkdir(std::string_view path) {
  tFileSystemGuard guard;
  tFatTarget target;
  if (!Locate(path, target)) return false;
  if (target.item) return EndFatCall(kFatExists);
  tFatDrive& drive = target.Drive();
  if (!MayChange(drive)) return false;
  const tFatStamp now = FatEngine().now;
  const uint32_t cluster = MakeFolderCluster(drive, *target.folder, now);
  // The FAT goes first, as for files: no folder may begin in a cluster that counts as free.
  if (cluster == 0 || !drive.Flush()) return EndFatCall(kFatNoSpace);

  tFatRecord record;
  record.SetAttributes(kFatFolder);
  record.SetStamp(now);
  record.SetFirstCluster(cluster);
  tFatItem created;
  if (tFatFolder(*target.folder).Create(target.name, true, record, created) != kFatOk) {
    drive.Table().FreeChain(cluster);
    drive.Flush();
    return EndFatCall(kFatNoSpace);
  }
  return EndFatCall(drive.Flush() ? kFatOk : kFatNoSpace);
}

bool FatRmdir(std::string_view path) {
  tFileSystemGuard guard;
  tFatTarget target;
  if (!Locate(path, target) || !target.item) return EndFatCall(kFatOk), false;
  if (!MayChange(target.Drive())) return false;
  if (!target.item->record.IsFolder()) return EndFatCall(kFatAccessRefused);
  if (target.Drive().InUse(*target.folder, *target.item)) return EndFatCall(kFatAccessRefused);
  const tFatNodeRef node = target.Drive().Open(target.folder, *target.item);
  tFatError error = kFatAccessRefused;
  if (!node || !IsEmpty(*node, error) || error) return EndFatCall(error);
  return EndFatCall(Delete(target));
}

bool FatIsOpen(std::string_view path) {
  tFileSystemGuard guard;
  tFatTarget target;
  return Locate(path, target) && target.item && IsOpen(target);
}

bool FatUnlink(std::string_view path) {
  tFileSystemGuard guard;
  tFatTarget target;
  if (!Locate(path, target)) return EndFatCall(target.folder ? kFatOk : kFatAccessRefused), false;
  return MayDeleteFile(target) && EndFatCall(Delete(target));
}

bool FatRename(std::string_view from, std::string_view to) {
  tFileSystemGuard guard;
  tFatTarget source, target;
  if (!Locate(to, target)) return false;
  if (target.item) return EndFatCall(kFatExists);
  if (!Locate(from, source)) return false;
  if (!source.item || &source.Drive() != &target.Drive()) return EndFatCall(kFatNotFound);
  tFatDrive& drive = source.Drive();
  if (!MayChange(drive)) return false;
  const tFatNodeRef node = drive.Open(source.folder, *source.item);
  if (!node) return EndFatCall(kFatNoSpace);
  for (tFatNodeRef folder = target.folder; folder; folder = folder->parent) {
    if (folder == node) return EndFatCall(kFatAccessRefused);  // a folder can't go into itself
  }

  // The new entry comes first: whatever fails or is pulled in between, the file has a name.
  tFatItem created;
  if (!CreateEntry(target, node->record, created)) return EndFatCall(kFatNoSpace);
  if (!tFatFolder(*source.folder).Remove(*source.item)) {
    tFatFolder(*target.folder).Remove(created);
    return EndFatCall(kFatNoSpace);
  }
  bool failed = false;
  node->place = tFatFolder(*target.folder).Place(created.index, failed).value();
  node->record = created.record;
  node->parent = target.folder;
  if (node->IsFolder() && source.folder != target.folder && !SetParent(*node, *target.folder))
    return EndFatCall(kFatNoSpace);
  return EndFatCall(drive.Flush() ? kFatOk : kFatNoSpace);
}

bool FatReplace(std::string_view from, std::string_view to) {
  tFileSystemGuard guard;
  tFatTarget source, target;
  if (!Locate(to, target) || (target.item && !MayDeleteFile(target))) return false;
  if (!Locate(from, source) || !MayDeleteFile(source)) return false;
  tFatDrive& drive = source.Drive();
  if (&drive != &target.Drive()) return EndFatCall(kFatNotFound);
  const tFatNodeRef node = drive.Open(source.folder, *source.item);
  if (node && target.item && drive.InUse(*target.folder, *target.item))
    return EndFatCall(kFatExists);  // itself
  if (!node || !tFatFolder(*source.folder).Remove(*source.item) || !drive.Sync())
    return EndFatCall(kFatNoSpace);

  tFatItem created;
  std::optional<uint32_t> replaced = 0;
  if (target.item)
    replaced = TakeOver(target, *node);
  else if (!CreateEntry(target, node->record, created))
    replaced.reset();
  // The old contents go when no power cut can bring back the entry that led to them.
  const bool isSafe = replaced && drive.Sync();
  if (isSafe || !replaced) drive.Table().FreeChain(replaced.value_or(node->chain.First()));
  drive.Flush();  // what this cannot free any more is only room lost
  return EndFatCall(isSafe ? kFatOk : kFatNoSpace);
}

int FatStat(std::string_view path, tFatStat& stat) {
  tFileSystemGuard guard;
  tFatNodeRef node;
  if (!EndFatCall(FatEngine().Resolve(path, node))) return -1;
  FillStat(*node, stat);
  return 0;
}

int FatFstat(int handle, tFatStat& stat) {
  tFileSystemGuard guard;
  const tFatFile* file = FatEngine().File(handle);
  if (!EndFatCall(file ? kFatOk : kFatBadHandle)) return -1;
  FillStat(*file->node, stat);
  return 0;
}

bool FatGetAttributes(std::string_view path, uint8_t& attributes) {
  tFatStat stat;
  if (FatStat(path, stat) != 0) return false;
  attributes = stat.attributes;
  return true;
}

bool FatSetAttributes(std::string_view path, uint8_t attributes) {
  constexpr uint8_t kFixed = kFatFolder | kFatLabel;
  tFileSystemGuard guard;
  tFatNodeRef node;
  if (!EndFatCall(FatEngine().Resolve(path, node))) return false;
  if (node->IsRoot() || (node->record.Attributes() ^ attributes) & kFixed)
    return EndFatCall(kFatNotFound);
  if (!MayChange(*node->drive)) return false;
  node->record.SetAttributes(attributes);
  return EndFatCall(node->drive->Update(*node) ? kFatOk : kFatNoSpace);
}

bool FatIsDirectory(std::string_view path) {
  tFatStat stat;
  return FatStat(path, stat) == 0 && stat.mode & 0x4000;
}

bool FatIsLabel(std::string_view path) {
  uint8_t attributes = 0;
  return FatGetAttributes(path, attributes) && attributes & kFatLabel;
}

bool FatChdir(std::string_view path) {
  tFileSystemGuard guard;
  tFatNodeRef node;
  if (!EndFatCall(FatEngine().Resolve(path, node))) return false;
  if (!node->IsFolder()) return EndFatCall(kFatNotFound);
  FatEngine().currentFolders[size_t(node->drive - FatEngine().drives.data())] = node;
  return true;
}

bool FatGetCwd(std::string_view path, std::string& folder) {
  tFileSystemGuard guard;
  tFatNodeRef node;
  if (!EndFatCall(
          FatEngine().Resolve(path.substr(0, path.size() > 1 && path[1] == ':' ? 2 : 0), node)))
    return false;
  folder = "\\";
  for (; !node->IsRoot(); node = node->parent)
    folder.insert(0, "\\" + ShortNameText(node->record.Name()));
  return true;
}
