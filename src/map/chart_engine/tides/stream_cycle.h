#pragma once

#include <array>

#include "map/chart_engine/tides/predictions.h"

namespace chart {

/** A stream table has a row for each hour from six before high water to six after. */
constexpr int kStreamRows = 13;
constexpr int kHighWaterRow = 6;
using tStreamRates = std::array<double, kStreamRows>;

/** In which rows a table has its two slacks and its two strongest streams. It does not say which
 *  is the flood, so the first one is called so. */
class tStreamCycle {
 public:
  explicit tStreamCycle(const tStreamRates& rates);

  /** False when the table shows no two streams. */
  bool IsWhole() const;
  /** Unknown for a row without an event. The first and the last row count as one. */
  tStream::tKind EventIn(int row) const;

 private:
  int firstSlack = 0, firstStream = 0, secondSlack = 0, secondStream = 0;
};

}  // namespace chart
