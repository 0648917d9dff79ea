#pragma once

#include <algorithm>
#include <utility>

#include "services/sensors/reading.h"
#include "sonar/chart/column_history.h"
#include "sonar/engine/automatic_gain.h"
#include "sonar/engine/bottom_tracker.h"
#include "sonar/engine/fish_tracker.h"
#include "sonar/engine/ping_parameters.h"

/** What has come of a ping. */
struct tProcessedPing {
  tSonarColumn column;
  tEchoes unfiltered;  // as logs, scopes and flashers want them: with the clutter of the surface
  std::vector<tFish> fish;
};

/** What a played ping brings along, and a transducer leaves to the sonar to find out. */
struct tKnownOfPing {
  tReading depth;
  std::optional<float> surfaceEnd = {};
};

/** One frequency, from its echoes to the columns of its chart. It belongs to the manager's lock. */
class tSonarChannel {
 public:
  explicit tSonarChannel(tFrequency frequency) : frequency(frequency), bottom(frequency) {}

  /** Every 50 ms: keeps the automatic gain and the sensitivities in step. */
  void Listen(const tNoiseWindow& noise, const tSonarSettings& settings);
  /** False when the level went no further than to an end of its range. */
  bool AdjustGain(tDisplayKind kind, int percent, const tSonarSettings& settings);

  /** False after a restart: this ping may have been under way with the settings of before. */
  bool WantsPing() { return !std::exchange(isRestarted, false); }
  /** False for the pings that a slow chart leaves out. Counts the ping. */
  bool MakesColumn(const tSonarRange& range);
  /** One without an echo counts, too: the chart goes by time. */
  void MissPing() { pingsToSkip = std::max(pingsToSkip - 1, 0); }
  tProcessedPing Process(const tEchoes& echoes, const std::optional<tKnownOfPing>& known,
                         const tSonarSettings& settings);
  /** The next ping is left out. */
  void Restart();

  const tFrequency frequency;
  tPingParameters ping;
  tPerDisplay<tSensitivity> sensitivities = tSonarSensitivities().of[frequency];
  tAutomaticGain gain;
  tBottomTracker bottom;
  tColumnHistory history;

 private:
  tPersistence persistence;
  tSurfaceFilter surfaceFilter;
  tFishTracker fishTracker;
  int pingsToSkip = 0;
  bool isRestarted = false;
  int strongSamples = 0;
};
