#pragma once

#include <vector>

#include "core/geo/running_average.h"
#include "sonar/engine/echoes.h"

/** Weakens what only one ping hears. */
class tPersistence {
 public:
  /** Mixes the samples with `parts` times as much of what was. Always as many samples. */
  void Apply(std::span<std::uint8_t> samples, int parts);
  void Forget() { history.clear(); }

 private:
  std::vector<std::uint8_t> history;
};

/** Takes the clutter of waves, bubbles and wake from under the surface: it stays the same from ping
 *  to ping, and a fish in it does not. */
class tSurfaceFilter {
 public:
  /** Level 0 is off, 3 the strongest. The clutter ends where the samples stay below the threshold,
   *  at the bottom at the latest. */
  void Apply(tEchoes& samples, int level, int threshold, int bottom, bool beginsAtSurface);
  void Forget() { isFresh = true; }

 private:
  bool isFresh = true;
  std::array<int, kPingSamples> usual{};  // 16 times the mean of each sample
  tRunningAverage extent;
};
