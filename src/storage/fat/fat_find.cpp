#include <algorithm>

#include "storage/fat/fat_engine.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_folder.h"
#include "storage/file_system_lock.h"

namespace {

void CopyItem(const tFatItem& item, tFindData& found) {
  const tShortName name = item.record.Name();
  std::copy_n(name.begin(), 8, found.name);
  std::copy_n(name.begin() + 8, 3, found.extension);
  found.attributes = item.record.Attributes();
  found.written = item.record.Stamp();
  found.size = item.record.Size();
  found.longName = item.longName;
  found.next = item.index + 1;
}

}  // namespace

bool FatFindFirst(tFindData& found, std::string_view pattern) {
  tFileSystemGuard guard;
  tFatEngine& engine = FatEngine();
  found = {};
  tFatTarget target;
  engine.error = engine.Locate(pattern, tWildcards::Allowed, target);
  if (engine.error) return false;
  found.drive = int(&target.Drive() - engine.drives.data());
  found.folder = std::move(target.folder);
  found.pattern = std::move(target.name);
  if (FatFindNext(found)) return true;
  FatFindClose(found);
  return false;
}

bool FatFindNext(tFindData& found) {
  tFileSystemGuard guard;
  if (!found.folder || !found.folder->drive) return false;  // the drive may be gone since
  tFolderReader reader(*found.folder, found.next);
  tFatItem item;
  while (reader.Next(item)) {
    if (!MatchesPattern(*found.pattern, item.record.Name(), item.longName)) continue;
    CopyItem(item, found);
    return true;
  }
  if (reader.HasFailed()) FatEngine().error = kFatDeviceFailed;
  return false;
}

void FatFindClose(tFindData& found) {
  tFileSystemGuard guard;
  found.folder.reset();
  found.pattern.reset();
  found.drive = -1;
}

std::string FoundName(const tFindData& found) {
  if (!found.longName.empty()) return found.longName;
  tShortName name;
  std::copy_n(found.name, 8, name.begin());
  std::copy_n(found.extension, 3, name.begin() + 8);
  return ShortNameText(name);
}
