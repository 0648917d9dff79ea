#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

/**
 * The mean of the last readings of a noisy value, such as an altitude or the supply voltage. The
 * first reading counts as if it had always been there.
 */
class tRunningAverage {
 public:
  /** Readings given as values are kept as whole numbers of 1/scale. */
  explicit tRunningAverage(int32_t size = 10, float scale = 100);

  void Add(int32_t sample);
  void AddValue(float value) { Add(Sample(value)); }

  /** Forgets what was and starts with this reading. */
  void Reset(int32_t sample);
  void ResetValue(float value) { Reset(Sample(value)); }

  int32_t Average() const;
  float AverageValue() const { return static_cast<float>(Average()) / scale; }

 private:
  int32_t Sample(float value) const;

  float scale;
  std::vector<int32_t> ring;
  size_t next = 0;
  int64_t sum = 0;
  bool empty = true;
};
