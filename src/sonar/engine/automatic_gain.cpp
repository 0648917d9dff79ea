#include "sonar/engine/automatic_gain.h"

#include <algorithm>
#include <numeric>

#include "sonar/engine/ping_parameters.h"

namespace {

constexpr int kNoiseClassLimits[] = {1, 146, 219, 288, 320};
constexpr int kInterferenceLimits[] = {5, 10, 15, 20, 25};
constexpr int kMostNoise = 381;

/** How many of the limits a value lies above. */
int ClassOf(std::span<const int> limits, int value) {
  return static_cast<int>(std::ranges::lower_bound(limits, value) - limits.begin());
}

int CountAbove(std::span<const std::uint8_t> samples, int level) {
  return static_cast<int>(std::ranges::count_if(samples, [&](int echo) { return echo > level; }));
}

/** What is stronger counts as noise. */
int NoiseLevel(int gain, int rejection) {
  const int levels[] = {gain, gain + 9 - gain / 8, gain + 3 - gain / 8, gain - 3 + gain / 8};
  return std::clamp(levels[rejection], kLowestGainByte, 255);
}

}  // namespace

void tAutomaticGain::SetSensitivity(int percent) {
  sensitivity = percent;
  gainByte = SonarGainByteFromPercent(std::clamp(percent, 0, 100));
}

void tAutomaticGain::ClassifyNoise(std::span<const std::uint8_t> noise, const tInput& input) {
  const int rejection = input.filters.noiseRejection;
  noiseCount = std::min(CountAbove(noise, NoiseLevel(gainByte, rejection)), 10);
  if (noiseSum > kMostNoise / 2) noiseCount /= 2;
  noiseSum = rejection == 0 ? 0 : std::clamp(noiseSum + noiseCount - 1, 0, kMostNoise);
  noiseClass = ClassOf(kNoiseClassLimits, noiseSum);

  if (!input.choosesPulse) return;
  pulseColumn = rejection == 0 ? 0 : std::min(noiseClass + rejection - 1, kLongestPulseColumn);
  if (!input.isChartAutomatic) return;
  // Another sonar, whose pings could be taken for the bottom.
  const int bottom = input.bottomEcho.value_or(0);
  const int interference = CountAbove(noise, std::max(bottom - bottom / 8 - 27, 0));
  pulseColumn = std::max(pulseColumn, ClassOf(kInterferenceLimits, interference));
}

/** A chart of which two thirds are echoes shows nothing. */
void tAutomaticGain::WatchClutter(int strongSamples) {
  constexpr int kTooMany = 1600;
  constexpr int kFew = 480;
  strongAverage.Add(strongSamples);
  const int usualTenths = strongAverage.Average() / (kTooMany / 10);
  if (usualTenths <= 10 && strongSamples < kTooMany) --clutter;
  if (usualTenths >= 10 && strongSamples > kTooMany) ++clutter;
  if (strongSamples >= kPingSamples - 1 && clutter % 5 == 4) clutter += 4;
  if (strongSamples <= kFew && clutter % 5 == 1) clutter -= 5;
  clutter = std::clamp(clutter, 0, 5 * kHighestGainByte);
}

void tAutomaticGain::Listen(tNoiseWindow window, const tInput& input) {
  smoothing.Apply(window, input.persistence);
  const auto noise = std::span<const std::uint8_t>(window).subspan(2);  // the receiver settles
  noiseAverage.Add(std::accumulate(noise.begin(), noise.end(), 0) / static_cast<int>(noise.size()));
  const int peak = std::ranges::max(noise);
  peakAverage.Add(peak);
  peak > peakFollower.Average() ? peakFollower.Reset(peak) : peakFollower.Add(peak);
  peakNoise = peakFollower.Average();
  ClassifyNoise(noise, input);
  WatchClutter(input.strongSamples);

  const int offset = input.wanted.offset;
  int quiet = (peakAverage.Average() + noiseAverage.Average()) / 2;
  int strongStep = -(offset / 2);
  if (clutter / 5 > quiet) {
    quiet = clutter / 5;
    // The count looks a step ahead, so that the gain does not flutter between two.
    strongStep += (clutter % 5 >= 3) - (clutter % 5 <= 1);
  }
  floorAverage.Add(input.bottomEcho ? SonarPercentFromGainByte(*input.bottomEcho) : 0);
  floor = floorAverage.Average();
  automaticAverage.Add(SonarPercentFromGainByte(quiet));
  automatic = automaticAverage.Average();
  strongLevel = SonarGainByteFromPercent(std::clamp(strongStep + automatic + offset, 0, 100));
  SetSensitivity(input.filters.autoSensitivity ? SensitivityAbove(floor, automatic + offset)
                                               : input.wanted.level);
}
