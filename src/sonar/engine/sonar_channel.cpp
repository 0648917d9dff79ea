#include "sonar/engine/sonar_channel.h"

#include <algorithm>

#include "core/geo/rounding.h"

void tSonarChannel::Listen(const tNoiseWindow& noise, const tSonarSettings& settings) {
  const tSonarFilters& filters = settings.filters[frequency];
  gain.Listen(noise, {.filters = filters,
                      .wanted = sensitivities[kChartDisplay],
                      .isChartAutomatic = settings.features.automaticChart,
                      .choosesPulse = !settings.test.noAutomaticRange,
                      .persistence = PersistenceOf(frequency, ping.depthClass, gain.noiseClass),
                      .bottomEcho = bottom.BottomEcho(),
                      .strongSamples = strongSamples});
  // Both are always right, so that the picture stays as it is when the user changes over.
  for (tSensitivity& one : sensitivities) {
    if (filters.autoSensitivity) {
      one.level = SensitivityAbove(gain.floor, gain.automatic + one.offset);
    } else {
      one.offset = one.level - gain.automatic;
    }
  }
}

bool tSonarChannel::AdjustGain(tDisplayKind kind, int percent, const tSonarSettings& settings) {
  tSensitivity& one = sensitivities[kind];
  const bool isAutomatic = settings.filters[frequency].autoSensitivity;
  const int floor = isAutomatic ? gain.floor : 0;
  // What of the offset lies beyond an end would swallow the first steps back.
  if (isAutomatic && percent > 0) one.offset = std::max(one.offset, floor - gain.automatic);
  if (isAutomatic && percent < 0) one.offset = std::min(one.offset, 100 - gain.automatic);

  const int wanted = one.level + percent;
  const int level = SensitivityAbove(floor, wanted);
  one.offset += level - one.level;
  one.level = level;
  if (kind == kChartDisplay) gain.SetSensitivity(level);
  return level == wanted;
}

void tSonarChannel::Restart() {
  isRestarted = true;
  persistence.Forget();
  surfaceFilter.Forget();
  fishTracker.Restart();
}

bool tSonarChannel::MakesColumn(const tSonarRange& range) {
  const int pings = range.PingsPerColumn();
  // The pings of a slow log are as rare as the columns, and may come a little early.
  const int early = pings / 2;
  pingsToSkip = std::min(pingsToSkip, pings - 1 + early);
  if (pingsToSkip > early) {
    --pingsToSkip;
    return false;
  }
  pingsToSkip += pings - 1;
  return true;
}

tProcessedPing tSonarChannel::Process(const tEchoes& echoes,
                                      const std::optional<tKnownOfPing>& known,
                                      const tSonarSettings& settings) {
  const tDepthSpan span{settings.range.upperLimit, settings.range.lowerLimit};
  ping.rangeInUse = span.lower;
  tBottom found = bottom.DetectBottom(echoes, span, gain.gainByte, known.has_value());
  if (known) {
    // Until the tracker has caught up with a log, it knows less of the bottom than the log does.
    if (!found.isFound) found.top = known->depth.value;
    found.isFound = known->depth.isValid;
    found.depth = known->depth.value;
    if (found.depth > span.lower - 2) found.top = span.lower;
    found.surfaceEnd = known->surfaceEnd.value_or(found.surfaceEnd);
  }

  tProcessedPing result;
  tSonarColumn& column = result.column;
  column.span = span;
  column.depth = {found.depth, found.isFound};
  column.automaticGain = gain.automatic;
  column.gainFloor = gain.floor;
  if (found.isFound) {
    column.surfaceEnd = column.SampleAt(found.surfaceEnd);
    column.bottom = std::max(column.SampleAt(found.top), 1);
  }

  tEchoes& samples = column.samples = echoes;
  if (settings.test.showsDetection) {
    bottom.ShowScores(samples, span);
    result.unfiltered = samples;
  } else {
    persistence.Apply(samples, ping.persistence);
    result.unfiltered = samples;
    const int clarity = settings.features.fishDepths ? tSonarFilters::kHighestLevel
                                                     : settings.filters[frequency].surfaceClarity;
    surfaceFilter.Apply(samples, clarity, gain.gainByte, column.bottom, span.upper == 0);
  }
  if (found.isFound) {
    result.fish = fishTracker.AddPing(samples, gain.gainByte, column.surfaceEnd, column.bottom);
  }
  strongSamples = static_cast<int>(
      std::ranges::count_if(samples, [&](int echo) { return echo >= gain.strongLevel; }));
  return result;
}
