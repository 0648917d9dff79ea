#pragma once

#include <cstdint>
#include <functional>

#include "core/kernel_lock.h"

/** Watches over one long piece of work on a map or chart file: lets other tasks run, notices when the
 *  work is no longer wanted, and ends it when a damaged file leads through the same bytes again and
 *  again. */
class tPace {
 public:
  explicit tPace(std::uint32_t fileSize, std::function<bool()> isCancelled = {})
      : left(std::int64_t{fileSize} * kTimesThroughFile), isCancelled(std::move(isCancelled)) {}

  /** Before each record, with the bytes that it is going to take. Once false, always false. */
  bool GoOn(std::uint32_t bytes) {
    KernelSafePoint();
    left -= bytes;
    if (++calls % kCallsToAsk == 0 && isCancelled && isCancelled()) left = -1;
    return left >= 0;
  }
  bool Stopped() const { return left < 0; }

  /** Something that should have been there could not be read. */
  void NoteLoss() { hasLosses = true; }
  bool HasLosses() const { return hasLosses || Stopped(); }

 private:
  /** An edge may serve the areas on both its sides, lines, and whatever else ends at the coast. */
  static constexpr int kTimesThroughFile = 32;
  static constexpr unsigned kCallsToAsk = 64;

  std::int64_t left;
  unsigned calls = 0;
  bool hasLosses = false;
  std::function<bool()> isCancelled;
};
