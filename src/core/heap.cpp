#include "core/heap.h"

#include <algorithm>
#include <cstring>
#include <new>

#include "core/block_header.h"
#include "core/heap_blocks.h"
#include "core/kernel_lock.h"
#include "core/trace.h"

namespace {

std::int32_t inUse = 0;
std::int32_t peak = 0;
bool (*reserve)() = [] { return false; };

// What the instrument's own allocator takes for n bytes: its limits are counted in this.
std::int32_t CountedSize(std::size_t n) {
  const std::size_t size = (n + 15) & ~std::size_t{7};
  return static_cast<std::int32_t>(size < 16 ? 16 : size);
}

}  // namespace

void* DeviceMalloc(std::size_t n) {
  tKernelLock lock;
  const auto fits = [n] {
    return n <= kDeviceHeapSize && inUse + CountedSize(n) <= kDeviceHeapSize;
  };
  void* block = nullptr;
  while (!fits() || !(block = heap_blocks::Take(n + sizeof(tBlockHeader)))) {
    DbgPrintf("malloc failure --> Flash.Cache.FreeSomeMemory()");
    if (!reserve()) {
      DbgPrintf("malloc failure --> returning 0!!");
      return nullptr;
    }
  }
  inUse += CountedSize(n);
  if (inUse > peak) peak = inUse;
  return new (block) tBlockHeader{n, 0, -1} + 1;
}

void DeviceFree(void* payload) {
  tKernelLock lock;
  tBlockHeader* header = HeaderOf(payload);
  inUse -= CountedSize(header->size);
  heap_blocks::GiveBack(header, header->size + sizeof(tBlockHeader));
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
  const std::int32_t left = kDeviceHeapSize - inUse - CountedSize(n);
  if (left < 0) return left;
  return std::min(left, static_cast<std::int32_t>(heap_blocks::SpareFor(n + sizeof(tBlockHeader))));
}

void* DeviceRawMalloc(std::size_t n) {
  tKernelLock lock;
  void* block = heap_blocks::Take(n + sizeof(tBlockHeader));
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
  heap_blocks::GiveBack(HeaderOf(memory), HeaderOf(memory)->size + sizeof(tBlockHeader));
}

void SetDeviceHeapReserve(bool (*freeSomeMemory)()) { reserve = freeSomeMemory; }

bool IsOnDeviceHeap(const void* p) { return heap_blocks::Contains(p); }

void* tOnDeviceHeap::operator new(std::size_t n) {
  if (void* p = DeviceMalloc(n)) return p;
  throw std::bad_alloc();
}

void tOnDeviceHeap::operator delete(void* p) {
  if (p) DeviceFree(p);
}
