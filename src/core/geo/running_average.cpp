#include "core/geo/running_average.h"

#include <algorithm>

#include "core/geo/rounding.h"

tRunningAverage::tRunningAverage(int32_t size, float perUnit)
    : scale(perUnit), ring(std::max(size, 1)) {}

void tRunningAverage::Add(int32_t sample) {
  if (empty) return Reset(sample);
  sum += int64_t{sample} - ring[next];
  ring[next] = sample;
  next = (next + 1) % ring.size();
}

void tRunningAverage::Reset(int32_t sample) {
  std::fill(ring.begin(), ring.end(), sample);
  sum = int64_t{sample} * static_cast<int64_t>(ring.size());
  next = 0;
  empty = false;
}

int32_t tRunningAverage::Average() const {
  return static_cast<int32_t>(sum / static_cast<int64_t>(ring.size()));
}

int32_t tRunningAverage::Sample(float value) const { return TruncateToInt32(value * scale); }
