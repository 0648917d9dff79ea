#pragma once

#include <cstdint>
#include <optional>

struct tMemoryFault {
  std::uintptr_t address;
  std::int32_t read;
  std::int32_t expected;
};

/** Tests the address and data lines in one free megabyte of the heap, and touches nothing else.
 *  Passes when the others would be left with too little for it. */
std::optional<tMemoryFault> TestMemory();
