#pragma once

#include <array>
#include <cstdint>
#include <deque>

#include "services/sensors/reading.h"

/** Three readings over the last minutes, for graphs: one sample of each in every period. */
class tSampleHistory {
 public:
  static constexpr float kNone = -10000;
  using tSamples = std::array<float, 3>;  // kNone where nothing was measured

  explicit tSampleHistory(int minutes = 20, int capacity = 2500);

  /** A period keeps its last valid readings. Periods without any stay empty. */
  void Add(std::int64_t nowMs, const std::array<tReading, 3>& readings);
  /** The oldest first; the last is that of now. */
  const std::deque<tSamples>& Samples() const { return samples; }

  int Minutes() const { return minutes; }
  int PeriodMs() const { return periodMs; }
  /** Keeps what was measured, at its place in time. */
  void Resize(int minutes, int capacity);

 private:
  int minutes;
  int capacity;
  int periodMs;
  std::deque<tSamples> samples;
  std::int64_t newestMs = 0;  // when the last sample's period began
};
