#include "storage/file_writer.h"

#include <algorithm>
#include <limits>

#include "storage/block_cache.h"
#include "storage/card_names.h"
#include "storage/file_reader.h"
#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

namespace {

/** The widest single value: it may lie across the end of a block. */
constexpr int kWidest = 8;

/** What is handed to the drive at once: a block, and four when the file has grown long. On a card
 *  a transfer costs as much as some 20 sectors in it. */
int BatchAt(int32_t offset) {
  constexpr int32_t kLongFile = 1 << 20;
  return (offset < kLongFile ? 1 : 4) * tVolume::kBlockSize;
}

std::vector<tFileWriter*> openWriters;  // guarded by the file system lock

/** By the name that the screens show, in whatever folder it is, or by its path on the card. */
bool IsCalled(const tStoredFile& file, const tString& name) {
  return IsSameName(file.name, name) || IsSameName(WithoutDrive(file.path), WithoutDrive(name));
}

}  // namespace

void tFileWriter::Begin(tVolume& on, const tStoredFile& file) {
  volume = &on;
  fileId = file.fileId;
  failed = false;
  offset = file.size / tVolume::kBlockSize * tVolume::kBlockSize;
  MakeRoomForBatch(0);
  openWriters.push_back(this);
}

void tFileWriter::MakeRoomForBatch(int begun) {
  waiting.resize(size_t(BatchAt(offset) + kWidest));
  SetBuffer(waiting.data(), static_cast<int>(waiting.size()));
  readEnd = 0;
  writePos = begun;
}

tVolumeResult tFileWriter::Create(int volumeIndex, const tNewFile& file) {
  Close();
  tFileSystemGuard guard;
  tVolume* on = VolumeManager().Volume(volumeIndex);
  if (!on || !on->IsPresent()) return tVolumeResult::NoVolume;
  int32_t created = tFileInfo::kNoFile;
  const tVolumeResult result = on->CreateFile(file, created);
  if (result == tVolumeResult::Done) Begin(*on, *on->Find(created));
  return result;
}

bool tFileWriter::OpenExisting(int32_t id) {
  Close();
  tFileSystemGuard guard;
  if (!tFileReader().Open(id)) return false;  // learns its size, which others may have changed
  tVolume* on = VolumeManager().VolumeOf(id);
  tStoredFile& file = *on->Find(id);
  if (file.busy || !on->OpenForWriting(file)) return false;
  file.busy = true;
  Begin(*on, file);
  const int begun = file.size - offset;  // of the last block, which is written again as a whole
  if (begun > 0 && !on->Read(file, offset, {waiting.data(), size_t(tVolume::kBlockSize)})) {
    End();
    return false;
  }
  writePos = begun;
  return true;
}

bool tFileWriter::Open(int volumeIndex, const tNewFile& file, bool append) {
  int32_t known = tFileInfo::kNoFile;
  {
    tFileSystemGuard guard;
    const tVolume* on = VolumeManager().Volume(volumeIndex);
    if (!on) return false;
    for (const auto& [id, old] : on->Files()) {
      if (IsCalled(old, file.name)) known = id;
    }
  }
  if (known != tFileInfo::kNoFile) {
    if (append) return OpenExisting(known);
    if (VolumeManager().DeleteFile(known) != tVolumeResult::Done) return false;
  }
  return Create(volumeIndex, file) == tVolumeResult::Done;
}

bool tFileWriter::WriteWaiting(int length) {
  tStoredFile* file = volume->Find(fileId);
  if (!file || length > std::numeric_limits<int32_t>::max() - offset) return false;
  BlockCache().Forget(fileId, offset, length);
  const auto write = [&](int from, int count) {
    if (!volume->Write(*file, offset + from, {&waiting[size_t(from)], size_t(count)})) return false;
    file->size = std::max(file->size, offset + from + count);
    return true;
  };
  if (write(0, length)) return true;
  // A medium that is nearly full gets the blocks that it has room for.
  for (int at = 0; at + tVolume::kBlockSize < length; at += tVolume::kBlockSize) {
    if (!write(at, tVolume::kBlockSize)) break;
  }
  return false;
}

void tFileWriter::End() {
  tStoredFile* file = volume->Find(fileId);
  if (!file || !volume->CloseWriting(*file)) failed = true;
  if (file) file->busy = false;
  std::erase(openWriters, this);
  volume = nullptr;
  SetBuffer(nullptr, 0);
}

bool tFileWriter::Flush() {
  tFileSystemGuard guard;
  const int batch = BatchAt(offset);
  failed = failed || !volume || !WriteWaiting(batch);
  if (failed) {
    if (volume) End();
    return false;
  }
  offset += batch;
  std::copy(buffer + batch, buffer + writePos, buffer);
  MakeRoomForBatch(writePos - batch);
  return true;
}

bool tFileWriter::Close() {
  tFileSystemGuard guard;
  if (volume && writePos > BatchAt(offset)) Flush();
  if (volume) {
    failed = writePos > 0 && !WriteWaiting(writePos);
    End();
  }
  return !failed;
}

bool tFileWriter::Reopen() { return Close() && OpenExisting(fileId); }

void tFileWriter::CloseAllOf(const tVolume& volume) {
  for (tFileWriter* writer : std::vector(openWriters)) {
    if (writer->volume == &volume) writer->Close();
  }
}
