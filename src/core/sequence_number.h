#pragma once

#include <atomic>
#include <cstdint>

/** A number that no request of this run has had before. */
inline std::int32_t NextSequenceNumber() {
  static std::atomic<std::int32_t> next{0};
  return next++;
}
