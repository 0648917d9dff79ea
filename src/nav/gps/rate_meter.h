#pragma once

#include <cmath>
#include <cstdint>

#include "core/geo/running_average.h"

/** How fast a value changes from fix to fix, averaged over the last ones. After a pause of 2 s it
 *  begins again with 0. */
class tRateMeter {
 public:
  /** `perMs` turns a change in a millisecond into the unit wanted. A `period` above 0 is that of an
   *  angle, which goes the short way round. */
  tRateMeter(int samples, double perMs, double period = 0)
      : average(samples), perMs(perMs), period(period) {}

  double Update(double value, std::int64_t nowMs) {
    constexpr int kPauseMs = 2000;
    const std::int64_t elapsed = nowMs - lastMs;
    if (elapsed > 0 && elapsed < kPauseMs) {
      double change = value - last;
      if (period > 0) change = std::remainder(change, period);
      average.AddValue(static_cast<float>(change * perMs / static_cast<double>(elapsed)));
    } else {
      average.ResetValue(0);
    }
    last = value;
    lastMs = nowMs;
    return average.AverageValue();
  }

 private:
  tRunningAverage average;
  double perMs;
  double period;
  double last = 0;
  std::int64_t lastMs = 0;
};
