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

/** Leaves the user's data as a power cut of the PC would, which brings what was written since the last
 *  sync to its disk page by page: here that many percent of the pages, from the front. For a watched
 *  program that ends now. */
void CutPower(int percentWritten);
