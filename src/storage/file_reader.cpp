#include "storage/file_reader.h"

#include <algorithm>
#include <array>

#include "storage/block_cache.h"
#include "storage/fat/fat_files.h"
#include "storage/fat_card_files.h"
#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

namespace {

constexpr int kRunSize = tCache::kRunBlocks * tCache::kBlockSize;

/** Hands the cache a stretch of a file that begins with one of its blocks. */
void KeepInCache(int32_t fileId, int32_t start, const tRefArray<uint8_t>& bytes) {
  constexpr int kBlock = tCache::kBlockSize;
  if (bytes.Size() == kBlock || bytes.Size() == kRunSize)
    return BlockCache().Add(fileId, start / kBlock, bytes);
  for (int at = 0; at < bytes.Size(); at += kBlock) {
    const tCache::tBlock block(kBlock);
    if (!block) return;
    std::copy_n(bytes.Get() + at, kBlock, block.Get());
    BlockCache().Add(fileId, (start + at) / kBlock, block);
  }
}

}  // namespace

bool tFileReader::Open(int32_t id, bool cacheable) {
  Close();
  tFileSystemGuard guard;
  tVolume* found = VolumeManager().VolumeOf(id);
  tStoredFile* file = found ? found->Find(id) : nullptr;
  const int32_t knownSize = file ? file->size : 0;
  if (!file || !found->OpenForReading(*file)) return false;
  if (file->size != knownSize) BlockCache().Forget(id, 0, knownSize);
  file->readers++;
  volume = found;
  fileId = id;
  size = file->size;
  source = cacheable ? tSource::CachedFile : tSource::File;
  return true;
}

int32_t tFileReader::FindFileId(int volume, const tString& name) {
  tFileSystemGuard guard;
  const tVolume* drive = VolumeManager().Volume(volume);
  if (!drive) return tFileInfo::kNoFile;
  const auto found = std::find_if(drive->Files().begin(), drive->Files().end(),
                                  [&](const auto& file) { return file.second.name == name; });
  return found == drive->Files().end() ? tFileInfo::kNoFile : found->first;
}

bool tFileReader::OpenByName(int volumeIndex, const tString& name, bool cacheable) {
  return Open(FindFileId(volumeIndex, name), cacheable);
}

void tFileReader::OpenFatHandle(int handle) {
  Close();
  const int64_t end = FatLseek(handle, 0, tFatSeek::End);
  if (end < 0) return;
  fatHandle = handle;
  size = static_cast<int32_t>(end);
  source = tSource::FatHandle;
}

void tFileReader::OpenMemory(const tRefArray<uint8_t>& bytes, int32_t length) {
  Close();
  memory = bytes;
  size = length;
  source = tSource::Memory;
}

void tFileReader::Release() {
  if (volume) {
    tFileSystemGuard guard;
    tStoredFile* file = volume->Find(fileId);
    if (file && --file->readers == 0) volume->CloseReading(*file);
  }
  if (fatHandle >= 0) FatClose(fatHandle);
  source = tSource::None;
  volume = nullptr;
  fatHandle = -1;
  memory = {};
}

void tFileReader::Close() {
  Release();
  size = 0;
  Use({});
}

int tFileReader::GetVolumeType() const { return volume ? volume->type : -1; }

void tFileReader::Seek(int32_t position) {
  position = std::max(position, 0);
  if (position >= bufferStart && position - bufferStart < readEnd) {
    readPos = static_cast<int>(position - bufferStart);
  } else {
    Use({{}, position, 0});
  }
}

void tFileReader::Use(tPiece piece) {
  held = std::move(piece.bytes);
  bufferStart = piece.start;
  SetBuffer(held.Get(), piece.length);
  writeEnd = 0;  // others may share the bytes
}

bool tFileReader::ReadSource(int32_t offset, std::span<uint8_t> out) {
  if (source == tSource::FatHandle) return ReadFatHandle(fatHandle, offset, out);
  return volume->Read(*volume->Find(fileId), offset, out);
}

tFileReader::tPiece tFileReader::Fetch(int32_t position) {
  if (source == tSource::Memory) return {memory, 0, size};
  const bool cached = source == tSource::CachedFile;
  const int blockSize = cached ? tCache::kBlockSize : tVolume::kBlockSize;
  const int32_t number = position / blockSize;
  const int32_t start = number * blockSize;
  tPiece piece{{}, start, std::min(blockSize, size - start)};

  tFileSystemGuard guard;
  if (volume && !volume->Find(fileId)) return {};
  if (cached) piece.bytes = BlockCache().Find(fileId, number);
  if (piece.bytes) {
    piece.start -= start % piece.bytes.Size();
    piece.length = std::min(piece.bytes.Size(), size - static_cast<int32_t>(piece.start));
    return piece;
  }
  // Who reads on gets the blocks that follow in the same call of the drive, and more of them when
  // he reads on and on.
  const int ahead = readEnd < tVolume::kBlockSize ? tVolume::kBlockSize : kRunSize;
  if (cached && readEnd > 0) piece.length = std::min(ahead - start % ahead, size - start);
  tRefArray<uint8_t> bytes((piece.length + blockSize - 1) / blockSize * blockSize);
  if (!bytes || !ReadSource(start, {bytes.Get(), static_cast<size_t>(bytes.Size())})) return {};
  if (cached) KeepInCache(fileId, start, bytes);
  piece.bytes = std::move(bytes);
  return piece;
}

bool tFileReader::Refill() {
  static constexpr std::array<uint8_t, 50> kZeros{};
  const int64_t next = bufferStart + readEnd;
  const bool isInside = !IsClosed() && next < size;
  tPiece piece = isInside ? Fetch(static_cast<int32_t>(next)) : tPiece{};
  const bool isRead = static_cast<bool>(piece.bytes);
  if (isInside && !isRead) Release();

  const int skipped = isRead ? static_cast<int>(next - piece.start) : 0;
  if (isRead && readPos == readEnd) {
    Use(std::move(piece));
    readPos = skipped;
    return true;
  }
  // A value that has begun goes on in the next piece, or in zeros behind the end.
  const std::span<const uint8_t> begun(buffer + readPos, static_cast<size_t>(readEnd - readPos));
  const auto more = isRead ? std::span<const uint8_t>(piece.bytes.Get(), size_t(piece.length))
                                 .subspan(size_t(skipped))
                           : kZeros;
  const auto length = static_cast<int>(begun.size() + more.size());
  tPiece joined{tRefArray<uint8_t>(length), bufferStart + readPos, length};
  if (!joined.bytes) return false;
  std::copy(more.begin(), more.end(), std::copy(begun.begin(), begun.end(), joined.bytes.Get()));
  Use(std::move(joined));
  return isRead;
}
