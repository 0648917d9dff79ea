#include "storage/block_cache.h"

#include <algorithm>
#include <cstring>

#include "core/heap.h"
#include "core/kernel_lock.h"

namespace {

constexpr int kMostBytes = 65536 * tCache::kBlockSize;
/** Above this fill of the heap new blocks take the place of old ones. */
constexpr int32_t kHeapForAll = kDeviceHeapSize / 4 * 3;

uint64_t Key(int32_t file, uint32_t block) {
  return static_cast<uint64_t>(static_cast<uint32_t>(file)) << 32 | block;
}

/** Of the run that the block lies in. No file or device has blocks with the highest bit. */
uint64_t RunKey(int32_t file, uint32_t block) {
  return Key(file, 1u << 31 | block / tCache::kRunBlocks);
}

/** File ids are never negative. */
int32_t DeviceKey(int drive) { return -1 - drive; }

}  // namespace

tCache& BlockCache() {
  static auto& cache = *new tCache;
  return cache;
}

tCache::tBlock tCache::Find(int32_t file, int32_t block) {
  tKernelLock lock;
  auto place = places.find(Key(file, static_cast<uint32_t>(block)));
  if (place == places.end()) place = places.find(RunKey(file, static_cast<uint32_t>(block)));
  if (place == places.end()) return {};
  entries.splice(entries.begin(), entries, place->second);
  return place->second->bytes;
}

void tCache::Add(int32_t file, int32_t block, const tBlock& bytes) {
  tKernelLock lock;
  const auto first = static_cast<uint32_t>(block);
  const uint64_t key = bytes.Size() > kBlockSize ? RunKey(file, first) : Key(file, first);
  Drop(key);
  const int most = DeviceHeapBytesInUse() > kHeapForAll ? bytesHeld : kMostBytes;
  while (bytesHeld + bytes.Size() > most && !entries.empty()) DropOldest();
  entries.push_front({key, bytes});
  places[key] = entries.begin();
  bytesHeld += bytes.Size();
}

void tCache::Drop(uint64_t key) {
  const auto place = places.find(key);
  if (place == places.end()) return;
  bytesHeld -= place->second->bytes.Size();
  entries.erase(place->second);
  places.erase(place);
}

void tCache::Forget(int32_t file, int32_t offset, int32_t length) {
  for (int64_t at = offset / kBlockSize; at * kBlockSize < int64_t(offset) + length; at++) {
    tKernelLock lock;  // for one block at a time: files can be long
    Drop(Key(file, static_cast<uint32_t>(at)));
    Drop(RunKey(file, static_cast<uint32_t>(at)));
  }
}

void tCache::Clear() {
  tKernelLock lock;
  places.clear();
  entries.clear();
  bytesHeld = 0;
}

bool tCache::FreeSomeMemory() {
  tKernelLock lock;
  if (entries.empty()) return false;
  for (size_t left = entries.size() / 16 + 1; left > 0; left--) DropOldest();
  return true;
}

bool tCache::GetSector(int drive, uint32_t sector, uint8_t* out) {
  const tBlock block = Find(DeviceKey(drive), static_cast<int32_t>(sector));
  if (block) std::memcpy(out, block.Get(), kBlockSize);
  return static_cast<bool>(block);
}

void tCache::SetSector(int drive, uint32_t sector, const uint8_t* data) {
  const tBlock block(kBlockSize);
  if (!block) return;
  std::memcpy(block.Get(), data, kBlockSize);
  Add(DeviceKey(drive), static_cast<int32_t>(sector), block);
}
