#include "map/chart_engine/tides/stream_cycle.h"

#include <functional>

namespace chart {

constexpr int kLastRow = kStreamRows - 1;

tStreamCycle::tStreamCycle(const tStreamRates& rates) {
  const auto best = [&](int row, int first, int last, auto isBetter) {
    for (int i = first; i <= last; ++i) {
      if (isBetter(rates[i], rates[row])) row = i;
    }
    return row;
  };
  const auto strongestAfter = [&](int row, int last) {
    return best(row, row + 1, last, std::greater());
  };

  // The first slack lies early in the table, or else at its end, from where the cycle goes round.
  firstSlack = rates[10] <= rates[11] ? 10 : rates[11] <= rates[12] ? 11 : 12;
  int start = 0;
  for (int row = 0; row < kHighWaterRow; ++row) {
    if (rates[row] > rates[firstSlack]) continue;
    if (row - start > 4) break;
    start = firstSlack = row;
  }
  const int rowsBeforeStart = firstSlack > kHighWaterRow ? kLastRow - firstSlack : 0;

  const int end = firstSlack > kHighWaterRow ? firstSlack - 7 : std::min(start, 3) + 6;
  firstStream = strongestAfter(start, end);
  if (firstStream == end) {
    while (firstStream < kLastRow && rates[firstStream + 1] >= rates[firstStream]) ++firstStream;
  }
  const auto halfCycleAfter = [&](int row) {
    return std::min(row + 6, kLastRow) - rowsBeforeStart;
  };
  secondSlack = best(firstStream, firstStream + 1, halfCycleAfter(firstStream), std::less());
  secondStream = strongestAfter(secondSlack, halfCycleAfter(secondSlack));

  if (firstSlack >= kHighWaterRow) return;
  secondStream = best(secondStream, 0, firstSlack - 1, std::greater());
  if (secondStream < kHighWaterRow)
    secondSlack = best(secondSlack, 0, secondStream - 1, std::less());
}

bool tStreamCycle::IsWhole() const {
  return firstSlack != firstStream && firstStream != secondSlack && secondSlack != secondStream &&
         secondStream != firstSlack;
}

tStream::tKind tStreamCycle::EventIn(int row) const {
  using enum tStream::tKind;
  const auto is = [&](int event) { return event % kLastRow == row % kLastRow; };
  if (is(firstSlack)) return SlackBeforeFlood;
  if (is(firstStream)) return MaxFlood;
  if (is(secondSlack)) return SlackBeforeEbb;
  return is(secondStream) ? MaxEbb : Unknown;
}

}  // namespace chart
