#pragma once

#include <optional>

/** When something crosses the horizon, in hours since the beginning of a day. Some days have none. */
struct tRiseAndSet {
  std::optional<double> rise = {};
  std::optional<double> set = {};
};

/** The first of each in the hours in which `altitude(hour)` is asked for: above 0 it is up. Near the
 *  poles an arc may be short, and its ends at any hour. */
tRiseAndSet FindRiseAndSet(auto altitude, int hours) {
  constexpr double kStep = 0.1, kClose = 0.001;
  tRiseAndSet found;
  bool wasUp = altitude(0.0) > 0;
  for (int i = 1; i <= hours * 10; ++i) {
    const bool isUp = altitude(i * kStep) > 0;
    auto& crossing = isUp ? found.rise : found.set;
    if (isUp != wasUp && !crossing) {
      double before = (i - 1) * kStep, after = i * kStep;
      while (after - before > kClose) {
        const double middle = (before + after) / 2;
        ((altitude(middle) > 0) == isUp ? after : before) = middle;
      }
      crossing = before;
    }
    wasUp = isUp;
  }
  return found;
}
