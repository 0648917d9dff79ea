#include "userdata/depth_range.h"

#include <algorithm>

std::span<const int> DepthRanges(tDepthUnit unit) {
  static constexpr int kFeet[] = {5,   10,  20,  30,   40,   60,   100,  150,  200,
                                  300, 500, 800, 1000, 1500, 2000, 4000, 8000, 10000};
  static constexpr int kFathoms[] = {1,  2,  4,   8,   10,  15,  20,  30,   40,
                                     60, 80, 100, 150, 200, 300, 500, 1000, 1500};
  static constexpr int kMetres[] = {2,   5,   10,  12,  15,  20,  30,   40,   60,
                                    100, 150, 200, 300, 500, 800, 1000, 2000, 3000};
  static constexpr std::span<const int> kRanges[] = {kFeet, kFathoms, kMetres};
  return ForUnit(kRanges, unit);
}

int ChooseDepthRange(double shown, double depth, tDepthUnit unit) {
  const auto ranges = DepthRanges(unit);
  auto range = std::ranges::lower_bound(ranges, shown);
  if (range == ranges.end()) --range;
  while (depth > 0.95 * *range && range + 1 != ranges.end()) ++range;
  // Not down to one that is too small, or the chart would jump to and fro over the same bottom.
  while (depth < 0.4 * *range && range != ranges.begin() && depth <= 0.95 * range[-1]) --range;
  return *range;
}
