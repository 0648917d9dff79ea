#include "storage/block_cache.h"

#include <algorithm>
#include <cstring>

#include "core/heap.h"
#include "core/kernel_lock.h"

namespace {

constexpr size_t kMostBlocks = 65536;
/** Above this fill of the heap new blocks take the place of old ones. */
constexpr int32_t kHeapForAll = kDeviceHeapSize / 4 * 3;

uint64_t Key(int32_t file, uint32_t block) {
  return static_cast<uint64_t>(static_cast<uint32_t>(file)) << 32 | block;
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
  const auto place = places.find(Key(file, static_cast<uint32_t>(block)));
  if (place == places.end()) return {};
  entries.splice(entries.begin(), entries, place->second);
  return place->second->bytes;
}

void tCache::Add(int32_t file, int32_t block, const tBlock& bytes) {
  tKernelLock lock;
  const bool isFull = entries.size() >= kMostBlocks || DeviceHeapBytesInUse() > kHeapForAll;
  if (isFull && !entries.empty()) DropOldest();
  const uint64_t key = Key(file, static_cast<uint32_t>(block));
  if (const auto old = places.find(key); old != places.end()) entries.erase(old->second);
  entries.push_front({key, bytes});
  places[key] = entries.begin();
}

void tCache::Forget(int32_t file, int32_t offset, int32_t length) {
  for (int64_t at = offset / kBlockSize; at * kBlockSize < int64_t(offset) + length; at++) {
    tKernelLock lock;  // for one block at a time: files can be long
    const auto place = places.find(Key(file, static_cast<uint32_t>(at)));
    if (place == places.end()) continue;
    entries.erase(place->second);
    places.erase(place);
  }
}

void tCache::Clear() {
  tKernelLock lock;
  places.clear();
  entries.clear();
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
