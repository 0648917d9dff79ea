#include "tides/harmonic_sum.h"

#include <algorithm>
#include <cmath>

#include "core/date_time.h"
#include "core/geo/angle.h"
#include "core/kernel_lock.h"
#include "tides/constituent_speeds.h"

namespace {

constexpr double kNegligible = 1e-7;

tTideTime BeginningOf(int year) {
  tDateTime newYear;
  newYear.year = year;
  return newYear.ToSeconds();
}

}  // namespace

tHarmonicSum::tHarmonicSum(const tTideYear& year, std::span<const tConstituent> constituents)
    : yearBegins(BeginningOf(year.year)) {
  const auto count = std::min({constituents.size(), year.slots.size(), kConstituentSpeeds.size()});
  for (std::size_t i = 0; i < count; ++i) {
    const auto [amplitude, phase] = constituents[i];
    if (!(std::abs(amplitude) > kNegligible)) continue;
    terms.push_back({.amplitude = double{year.slots[i].nodeFactor} * amplitude,
                     .phase = double{year.slots[i].argumentRadians} - phase,
                     .radiansPerMinute = kConstituentSpeeds[i] * kPi / 180 / 60});
  }
}

int tHarmonicSum::MinuteOfYear(tTideTime time) const {
  return static_cast<int>(std::floor(static_cast<double>(time - yearBegins) / 60));
}

double tHarmonicSum::At(int minute) const {
  KernelSafePoint();
  double sum = 0;
  for (const tTerm& term : terms) {
    const double turns = (minute * term.radiansPerMinute + term.phase) / kTwoPi;
    sum += term.amplitude * std::cos((turns - std::trunc(turns)) * kTwoPi);
  }
  return sum;
}

// Each term is an arrow that is turned on by some minutes' angle, which needs no cosine. Several go side
// by side, since the processor would otherwise wait for every turn.
std::vector<double> tHarmonicSum::Series(int firstMinute, int count) const {
  constexpr int kArrows = 4;
  std::vector<double> sums((std::max(count, 0) + kArrows - 1) / kArrows * kArrows);
  for (const tTerm& term : terms) {
    KernelSafePoint();
    const double turnX = std::cos(kArrows * term.radiansPerMinute);
    const double turnY = std::sin(kArrows * term.radiansPerMinute);
    double x[kArrows], y[kArrows];
    for (int arrow = 0; arrow < kArrows; ++arrow) {
      const double angle = (firstMinute + arrow) * term.radiansPerMinute + term.phase;
      x[arrow] = term.amplitude * std::cos(angle);
      y[arrow] = term.amplitude * std::sin(angle);
    }
    for (std::size_t i = 0; i < sums.size(); i += kArrows) {
      for (int arrow = 0; arrow < kArrows; ++arrow) {
        sums[i + arrow] += x[arrow];
        const double nextX = x[arrow] * turnX - y[arrow] * turnY;
        y[arrow] = x[arrow] * turnY + y[arrow] * turnX;
        x[arrow] = nextX;
      }
    }
  }
  sums.resize(std::max(count, 0));
  return sums;
}
