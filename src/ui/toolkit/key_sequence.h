#pragma once

#include <cstddef>
#include <span>

/** Follows keys (tWindowCode) through a sequence by which the service department gets to what users
 *  should not stumble on. A wrong one counts for nothing, not even as the first of a new try. */
class tKeySequence {
 public:
  /** The keys are a constant table. */
  explicit tKeySequence(std::span<const int> keys) : keys(keys) {}

  bool IsCompletedBy(int key) {
    matched = key == keys[matched] ? matched + 1 : 0;
    if (matched < keys.size()) return false;
    Restart();
    return true;
  }
  void Restart() { matched = 0; }

 private:
  const std::span<const int> keys;
  std::size_t matched = 0;
};
