#include "instruments/pages/temperature_axis.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr double kHalfRanges[] = {0.25, 0.5, 1,   2,   5,   10,  15,  20,  30,  40,  50,
                                  75,   100, 150, 200, 250, 300, 400, 500, 750, 1000};
constexpr tAxisSteps kDegreeSteps[] = {{0.1, 0.02}, {0.2, 0.05}, {0.5, 0.1}, {1, 0.2}, {2, 0.5},
                                       {5, 1},      {10, 2},     {20, 5},    {50, 10}, {100, 20},
                                       {200, 50},   {500, 100},  {1000, 200}};
constexpr tAxisSteps kMinuteSteps[] = {{1, 0.2}, {2, 0.5}, {5, 1},   {10, 2},   {15, 3},  {20, 5},
                                       {30, 10}, {60, 15}, {90, 20}, {120, 30}, {150, 30}};

tAxisSteps Finest(std::span<const tAxisSteps> choices, double range, int pixels) {
  constexpr int kLabelRoom = 55;
  const double least = range / std::max(pixels / kLabelRoom, 1);
  const auto fitting = std::ranges::find_if(choices, [&](auto& s) { return s.major >= least; });
  return fitting == choices.end() ? choices.back() : *fitting;
}

}  // namespace

tTemperatureAxis tTemperatureAxis::Around(double coldest, double warmest) {
  constexpr double kSpare = 0.25;
  const double low = std::floor(coldest - kSpare), high = std::ceil(warmest + kSpare);
  tTemperatureAxis axis{.isTooLow = low<kLowest, .isTooHigh = high> kHighest};
  for (const double half : kHalfRanges) {
    axis.lower = std::floor(std::clamp(low, 10 * kLowest, 10 * kHighest) / half) * half;
    axis.upper = axis.lower + 2 * half;
    if (high <= axis.upper) break;
  }
  return axis;
}

tAxisSteps TemperatureSteps(double degrees, int pixels) {
  return Finest(kDegreeSteps, degrees, pixels);
}

tAxisSteps MinuteSteps(double minutes, int pixels) { return Finest(kMinuteSteps, minutes, pixels); }
