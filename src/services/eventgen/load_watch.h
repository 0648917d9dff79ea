#pragma once

#include <algorithm>
#include <atomic>

/** Tells whether the unit has time for pictures that are nice to have. Asked every 50 ms. */
class tLoadWatch {
 public:
  /** Whether the unit had nothing to do at some moment since the last call. */
  void Note(bool wasIdle) { score = std::clamp(score + (wasIdle ? -3 : 1), 0, kWorst); }
  bool IsBusy() const { return score >= kBusy; }

 private:
  static constexpr int kWorst = 80;
  static constexpr int kBusy = 40;
  std::atomic<int> score = 10;
};
