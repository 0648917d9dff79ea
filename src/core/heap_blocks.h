#pragma once

#include <cstddef>

/** The memory behind the device heap: blocks of an arena that lives until the program ends. Guarded
 *  by the kernel lock. Sanitizer builds stop at any use of what is free. */
namespace heap_blocks {

/** At least n bytes, aligned to 16. Null when there is no room. */
void* Take(std::size_t n);
/** With the n that it was taken with. */
void GiveBack(void* block, std::size_t n);
/** What Take(n) would leave unused of a block given back, or of the room never used so far. */
std::size_t SpareFor(std::size_t n);
bool Contains(const void* p);

}  // namespace heap_blocks
