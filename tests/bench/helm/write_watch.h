#pragma once

#include <cstddef>
#include <functional>

/** The unit is about to write to a file of the PC. */
struct tFileWrite {
  bool isToCard;  // else to the file of its user data
  std::size_t bytes;
  /** Writes so much of it as a process may have written that is killed in the middle. */
  std::function<void()> begin;
};

/** Asks before each write from now on, on the task that makes it; false makes it fail. */
void WatchWrites(std::function<bool(const tFileWrite&)> watcher);
