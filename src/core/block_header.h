#pragma once

#include <cstddef>
#include <cstdint>

/** What lies before every block of the device heap. `count` holds -1 minus the references. */
struct alignas(16) tBlockHeader {
  std::size_t size;       // payload bytes asked for
  std::int32_t elements;  // of an array; 0 for a single object
  std::int32_t count;
};

inline tBlockHeader* HeaderOf(const void* payload) {
  // The compiler must not reason about the object alone: its block begins before it.
  asm("" : "+r"(payload));
  return static_cast<tBlockHeader*>(const_cast<void*>(payload)) - 1;
}
