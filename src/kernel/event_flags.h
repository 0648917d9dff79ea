#pragma once

#include <cstdint>

#include "kernel/task_list.h"

/** Bits of which tasks wait for all at once. Completing them releases every waiter and clears the
 *  bits; with nobody waiting the completion stays for the next Wait. */
class tEventFlags {
 public:
  explicit constexpr tEventFlags(std::uint32_t mask) : mask(mask) {}
  tEventFlags(const tEventFlags&) = delete;
  tEventFlags& operator=(const tEventFlags&) = delete;

  void Wait();
  /** Also from interrupts. */
  void Set(std::uint32_t bits);

 private:
  const std::uint32_t mask;
  std::uint32_t bits = 0;
  tTaskList waiters;
};
