#include "codec/jpeg2000/scaler.h"

#include <algorithm>

void tJ2kScaler::Accumulate(const tSample* row) {
  sums.resize((width + reduction - 1) / reduction);
  for (uint32_t x = 0; x < width; ++x) {
    if (!pickFirst)
      sums[x / reduction] += row[x];
    else if (rowsInSums == 0 && x % reduction == 0)
      sums[x / reduction] = row[x];
  }
  ++rowsInSums;
}

void tJ2kScaler::Average() {
  scaled.resize(sums.size());
  for (uint32_t x = 0; x < sums.size(); ++x) {
    const uint32_t across = std::min(width - x * reduction, reduction);
    scaled[x] = pickFirst ? sums[x] : sums[x] / (tSample{across} * rowsInSums);
  }
  std::fill(sums.begin(), sums.end(), 0);
  rowsInSums = 0;
}

void tJ2kScaler::Interpolate(const tSample* above, const tSample* below, uint32_t step) {
  const auto factor = static_cast<tSample>(enlargement);
  const auto at = [&](uint32_t x) { return above[x] + (below[x] - above[x]) * step / factor; };
  scaled.resize(std::size_t{width} * enlargement);
  for (uint32_t x = 0; x < width; ++x) {
    const tSample here = at(x), next = x + 1 < width ? at(x + 1) : here;
    for (uint32_t i = 0; i < enlargement; ++i) {
      scaled[std::size_t{x} * enlargement + i] = here + (next - here) * i / factor;
    }
  }
}
