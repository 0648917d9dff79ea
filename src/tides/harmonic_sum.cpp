#include "tides/harmonic_sum.h"

#include <algorithm>
#include <cmath>

#include "core/date_time.h"
#include "core/geo/angle.h"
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
  double sum = 0;
  for (const tTerm& term : terms) {
    const double turns = (minute * term.radiansPerMinute + term.phase) / kTwoPi;
    sum += term.amplitude * std::cos((turns - std::trunc(turns)) * kTwoPi);
  }
  return sum;
}

// Each term is an arrow that is turned on by a minute's angle, which needs no cosine.
std::vector<double> tHarmonicSum::Series(int firstMinute, int count) const {
  std::vector<double> sums(std::max(count, 0));
  for (const tTerm& term : terms) {
    const double angle = firstMinute * term.radiansPerMinute + term.phase;
    const double turnX = std::cos(term.radiansPerMinute), turnY = std::sin(term.radiansPerMinute);
    double x = term.amplitude * std::cos(angle), y = term.amplitude * std::sin(angle);
    for (double& sum : sums) {
      sum += x;
      const double nextX = x * turnX - y * turnY;
      y = x * turnY + y * turnX;
      x = nextX;
    }
  }
  return sums;
}
