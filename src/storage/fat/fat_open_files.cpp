#include <algorithm>

#include "storage/fat/fat_engine.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_folder.h"
#include "storage/fat/fat_idle.h"
#include "storage/file_system_lock.h"

namespace {

/** Runs a call on an open file and keeps its error. Null when the handle is not open. */
tFatFile* Begin(int handle) {
  tFatFile* file = FatEngine().File(handle);
  FatEngine().error = file ? kFatOk : kFatBadHandle;
  return file;
}

tFatFile* BeginWriting(int handle) {
  tFatFile* file = Begin(handle);
  if (file && !(file->flags & (kFatWrite | kFatReadWrite))) {
    FatEngine().error = kFatBadHandle;
    return nullptr;
  }
  return file;
}

tFatError Truncate(tFatFile& file) {
  const uint32_t oldSize = file.Size();
  file.node->record.ClearAccessDate();
  const tFatError error = file.Shrink(0, FatEngine().now);
  if (error == kFatOk) return kFatOk;
  file.node->record.SetSize(oldSize);
  return kFatAccessRefused;
}

tFatError OpenExisting(const tFatTarget& target, uint32_t flags, tFatFile& file) {
  const tFatRecord& record = target.item->record;
  const bool changes = flags & (kFatWrite | kFatReadWrite | kFatTruncate);
  if (record.IsFolder() || record.IsLabel()) return kFatAccessRefused;
  if (flags & kFatCreate && flags & kFatExclusive) return kFatExists;
  if (changes && (record.Attributes() & kFatReadOnly || target.Drive().IsWriteProtected()))
    return kFatAccessRefused;
  file.node = target.Drive().Open(target.folder, *target.item);
  if (!file.node) return kFatNoSpace;
  return flags & kFatTruncate ? Truncate(file) : kFatOk;
}

tFatError CreateNew(const tFatTarget& target, uint32_t flags, int mode, tFatFile& file) {
  if (!(flags & kFatCreate)) return kFatNotFound;
  if (!(flags & (kFatWrite | kFatReadWrite)) || target.Drive().IsWriteProtected())
    return kFatAccessRefused;
  tFatRecord record;
  record.SetAttributes(mode == 0x80 ? kFatReadOnly : 0);
  record.SetStamp(FatEngine().now);
  tFatDrive& drive = target.Drive();
  tFatItem created;
  if (const tFatError error = tFatFolder(*target.folder).Create(target.name, true, record, created))
    return error;
  if (!drive.Flush()) return kFatNoSpace;
  file.node = drive.Open(target.folder, created);
  return file.node ? kFatOk : kFatNoSpace;
}

}  // namespace

int FatOpen(std::string_view path, uint32_t flags, int mode) {
  tFileSystemGuard guard;
  tFatEngine& engine = FatEngine();
  const auto free =
      std::find_if(engine.files.begin(), engine.files.end(),
                   [](const tFatFile& file) { return !file.IsOpen() && !file.isDropped; });
  if (free == engine.files.end()) return EndFatCall(kFatTooManyOpenFiles), -1;
  tFatTarget target;
  if (!EndFatCall(engine.Locate(path, tWildcards::Refused, target))) return -1;

  tFatFile file;
  file.flags = flags;
  if (!EndFatCall(target.item ? OpenExisting(target, flags, file)
                              : CreateNew(target, flags, mode, file)))
    return -1;
  *free = std::move(file);
  return int(free - engine.files.begin());
}

int FatClose(int handle) {
  tFileSystemGuard guard;
  tFatFile* file = Begin(handle);
  const bool done = file && EndFatCall(file->Flush(FatEngine().now));
  if (handle >= 0 && handle < tFatEngine::kOpenFiles) FatEngine().files[size_t(handle)] = {};
  return done ? 0 : -1;
}

bool FatSetIdle(int handle, bool isIdle) {
  tFileSystemGuard guard;
  tFatFile* file = Begin(handle);
  if (file) file->isIdle = isIdle;
  return file != nullptr;
}

int32_t FatRead(int handle, void* out, int32_t count) {
  tFileSystemGuard guard;
  tFatFile* file = Begin(handle);
  if (!file) return -1;
  if (!out || count <= 0) return 0;
  uint32_t done = 0;
  return EndFatCall(file->Read(static_cast<uint8_t*>(out), uint32_t(count), done)) ? int32_t(done)
                                                                                   : -1;
}

int32_t FatWrite(int handle, const void* data, int32_t count) {
  tFileSystemGuard guard;
  tFatFile* file = BeginWriting(handle);
  if (!file) return -1;
  if (!data || count <= 0) return 0;
  return EndFatCall(file->Write(static_cast<const uint8_t*>(data), uint32_t(count))) ? count : -1;
}

int64_t FatLseek(int handle, int64_t offset, tFatSeek origin) {
  tFileSystemGuard guard;
  tFatFile* file = Begin(handle);
  if (!file) return -1;
  const int64_t start = origin == tFatSeek::Start     ? 0
                        : origin == tFatSeek::Current ? file->position
                                                      : file->Size();
  if (start + offset < 0) return EndFatCall(kFatInvalidArgument), -1;
  file->position = uint32_t(std::min<int64_t>(start + offset, file->Size()));
  return file->position;
}

bool FatFlush(int handle) {
  tFileSystemGuard guard;
  tFatFile* file = BeginWriting(handle);
  return file && EndFatCall(file->Flush(FatEngine().now));
}

bool FatChsize(int handle, uint32_t size) {
  tFileSystemGuard guard;
  tFatFile* file = BeginWriting(handle);
  if (!file) return false;
  FatEngine().DropIdle(file->node);
  const auto users = std::count_if(FatEngine().files.begin(), FatEngine().files.end(),
                                   [&](const tFatFile& other) { return other.node == file->node; });
  if (users > 1) return EndFatCall(kFatFileShared);
  if (size >= file->Size()) return EndFatCall(kFatInvalidArgument);
  return EndFatCall(file->Shrink(size, FatEngine().now));
}

int32_t FatPreallocate(int handle, int32_t clusters, int rule) {
  tFileSystemGuard guard;
  tFatFile* file = BeginWriting(handle);
  if (!file) return -1;
  const auto fit = rule == 2   ? tFatTable::tFit::Exact
                   : rule == 3 ? tFatTable::tFit::Longest
                               : tFatTable::tFit::First;
  uint32_t added = 0;
  if (!EndFatCall(file->Preallocate(uint32_t(std::max(clusters, 0)), fit, FatEngine().now, added)))
    return -1;
  return int32_t(added);
}
