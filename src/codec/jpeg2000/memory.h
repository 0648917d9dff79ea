#pragma once

#include <memory_resource>
#include <vector>

#include "codec/jpeg2000/jpeg2000.h"

/** All memory of one decoder, taken from the caller's functions. Containers use it as their memory
 *  resource; there a failed request ends the work with "no memory". */
class tJ2kMemory : public std::pmr::memory_resource {
 public:
  tJ2kMemory(tJ2kAllocateFunction allocate, void* allocateArgument, tJ2kFreeFunction free,
             void* freeArgument)
      : allocate(allocate),
        allocateArgument(allocateArgument),
        free(free),
        freeArgument(freeArgument) {}

  /** Null when the size is 0 or the caller has none left. Aligned to 8 bytes, not cleared. */
  void* Allocate(std::size_t size);
  /** Clears the caller's pointer and returns what its free function said. */
  int32_t Free(void*& payload);
  /** Moves a block into a larger one whose new bytes are 0. Null when that cannot be had: the old
   *  block then stays as it is. */
  void* Grow(void* old, std::size_t oldSize, std::size_t newSize);

 private:
  void* do_allocate(std::size_t size, std::size_t alignment) override;
  void do_deallocate(void* payload, std::size_t size, std::size_t alignment) override;
  bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

  tJ2kAllocateFunction allocate;
  void* allocateArgument;
  tJ2kFreeFunction free;
  void* freeArgument;
};

template <class T>
using tJ2kVector = std::pmr::vector<T>;
