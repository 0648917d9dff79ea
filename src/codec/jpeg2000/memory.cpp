#include "codec/jpeg2000/memory.h"

#include <cstring>
#include <limits>

#include "codec/jpeg2000/failure.h"

namespace {

// In front of every payload; it keeps the size for callers that look at their heap.
struct tBlockHeader {
  int32_t reserved;
  int32_t size;
};

constexpr std::size_t kLargestBlock = std::numeric_limits<int32_t>::max() - sizeof(tBlockHeader);

}  // namespace

void* tJ2kMemory::Allocate(std::size_t size) {
  if (!allocate || size == 0 || size > kLargestBlock) return nullptr;
  auto* header =
      static_cast<tBlockHeader*>(allocate(size + sizeof(tBlockHeader), allocateArgument));
  if (!header) return nullptr;
  *header = {0, static_cast<int32_t>(size)};
  return header + 1;
}

int32_t tJ2kMemory::Free(void*& payload) {
  if (!payload) return 0;
  void* block = static_cast<tBlockHeader*>(payload) - 1;
  payload = nullptr;
  return free(block, freeArgument);
}

void* tJ2kMemory::Grow(void* old, std::size_t oldSize, std::size_t newSize) {
  if (oldSize >= newSize) return nullptr;
  void* grown = Allocate(newSize);
  if (!grown) return nullptr;
  if (oldSize) std::memcpy(grown, old, oldSize);
  std::memset(static_cast<char*>(grown) + oldSize, 0, newSize - oldSize);
  Free(old);
  return grown;
}

void* tJ2kMemory::do_allocate(std::size_t size, std::size_t alignment) {
  void* payload = alignment <= sizeof(tBlockHeader) ? Allocate(size) : nullptr;
  J2kRequire(payload, kJ2kNoMemory);
  return payload;
}

void tJ2kMemory::do_deallocate(void* payload, std::size_t, std::size_t) { Free(payload); }
