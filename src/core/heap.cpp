#include "core/heap.h"

#include <cstring>
#include <new>

#include "core/block_header.h"
#include "core/kernel_lock.h"

// Free blocks wait in lists by size class; a block keeps its class for life. Sizes grow by an
// eighth, so at most that much is lost, and taking or giving back is a few instructions.
namespace {

constexpr std::size_t kArenaSize = 1u << 28;
constexpr std::int32_t kCountedLimit = 0x3400000;
constexpr int kClasses = 256;

alignas(16) std::byte arena[kArenaSize];
std::size_t used = 0;
struct tFreeBlock {
  tFreeBlock* next;
};
tFreeBlock* freeBlocks[kClasses];
std::int32_t inUse = 0;
std::int32_t peak = 0;
bool (*reserve)() = [] { return false; };

struct tSizeClass {
  int index;
  std::size_t size;
};

tSizeClass SizeClass(std::size_t n) {
  std::size_t units = (n + 15) / 16;
  if (units < 16) return {static_cast<int>(units), (units + !units) * 16};
  const int shift = 63 - __builtin_clzll(units) - 3;
  const std::size_t step = std::size_t{1} << shift;
  units = (units + step - 1) & ~(step - 1);
  const int top = 63 - __builtin_clzll(units);
  return {16 + (top - 4) * 8 + static_cast<int>((units >> (top - 3)) & 7), units * 16};
}

void* Take(std::size_t n) {
  if (n > kArenaSize) return nullptr;
  const tSizeClass c = SizeClass(n);
  if (tFreeBlock* block = freeBlocks[c.index]) {
    freeBlocks[c.index] = block->next;
    return block;
  }
  if (used + c.size > kArenaSize) return nullptr;
  void* block = arena + used;
  used += c.size;
  return block;
}

void GiveBack(void* memory, std::size_t n) {
  const int index = SizeClass(n).index;
  freeBlocks[index] = new (memory) tFreeBlock{freeBlocks[index]};
}

// What the instrument's own allocator takes for n bytes: its limits are counted in this.
std::int32_t CountedSize(std::size_t n) {
  const std::size_t size = (n + 15) & ~std::size_t{7};
  return static_cast<std::int32_t>(size < 16 ? 16 : size);
}

}  // namespace

void* DeviceMalloc(std::size_t n) {
  if (n > static_cast<std::size_t>(kCountedLimit)) return nullptr;
  tKernelLock lock;
  const std::int32_t counted = CountedSize(n);
  void* block = nullptr;
  while (inUse + counted > kCountedLimit || !(block = Take(n + sizeof(tBlockHeader)))) {
    if (!reserve()) return nullptr;
  }
  inUse += counted;
  if (inUse > peak) peak = inUse;
  return new (block) tBlockHeader{n, 0, -1} + 1;
}

void DeviceFree(void* payload) {
  tKernelLock lock;
  tBlockHeader* header = HeaderOf(payload);
  inUse -= CountedSize(header->size);
  GiveBack(header, header->size + sizeof(tBlockHeader));
}

std::int32_t DeviceHeapBytesInUse() {
  tKernelLock lock;
  return inUse;
}

std::int32_t DeviceHeapPeakBytes() {
  tKernelLock lock;
  return peak;
}

std::int32_t DeviceHeapSpareFor(std::size_t n) {
  tKernelLock lock;
  return kCountedLimit - inUse - CountedSize(n);
}

void* DeviceRawMalloc(std::size_t n) {
  tKernelLock lock;
  void* block = Take(n + sizeof(tBlockHeader));
  return block ? new (block) tBlockHeader{n, 0, 0} + 1 : nullptr;
}

void* DeviceRawCalloc(std::size_t count, std::size_t size) {
  std::size_t n;
  if (__builtin_mul_overflow(count, size, &n)) return nullptr;
  void* memory = DeviceRawMalloc(n);
  if (memory) std::memset(memory, 0, n);
  return memory;
}

void DeviceRawFree(void* memory) {
  tKernelLock lock;
  GiveBack(HeaderOf(memory), HeaderOf(memory)->size + sizeof(tBlockHeader));
}

void SetDeviceHeapReserve(bool (*freeSomeMemory)()) { reserve = freeSomeMemory; }

bool IsOnDeviceHeap(const void* p) { return p >= arena && p < arena + kArenaSize; }

void* tOnDeviceHeap::operator new(std::size_t n) {
  if (void* p = DeviceMalloc(n)) return p;
  throw std::bad_alloc();
}

void tOnDeviceHeap::operator delete(void* p) {
  if (p) DeviceFree(p);
}
