#pragma once

#include <optional>

#include "core/geo/running_average.h"
#include "sonar/engine/echo_filter.h"
#include "sonar/sonar_settings.h"

/** What the receiver hears between two pings. */
using tNoiseWindow = std::array<std::uint8_t, 200>;

/** Chooses the sensitivity of one channel: as high as noise and clutter allow, and never so low
 *  that the bottom is lost. Sensitivities are percent. */
class tAutomaticGain {
 public:
  /** What it has to go by. */
  struct tInput {
    tSonarFilters filters;
    tSensitivity wanted;
    bool isChartAutomatic = true;
    bool choosesPulse = true;
    int persistence = 0;
    std::optional<int> bottomEcho;  // none while the bottom is searched for
    int strongSamples = 0;          // of the last ping: at or above `strongLevel`
  };

  /** Every 50 ms. */
  void Listen(tNoiseWindow noise, const tInput& input);
  void SetSensitivity(int percent);

  int automatic = 100;    // what it would choose
  int floor = 0;          // the bottom is just seen
  int sensitivity = 100;  // in use
  int gainByte = kLowestGainByte;
  int strongLevel = kLowestGainByte;
  int noiseClass = 0;  // 0 to 5
  int pulseColumn = 0;

  // ---- for the service department
  int noiseCount = 0;
  int noiseSum = 0;  // rises while there is noise, and falls slowly
  int peakNoise = 0;
  tRunningAverage noiseAverage;

 private:
  void ClassifyNoise(std::span<const std::uint8_t> noise, const tInput& input);
  void WatchClutter(int strongSamples);

  tPersistence smoothing;
  tRunningAverage peakAverage, peakFollower, strongAverage, floorAverage, automaticAverage;
  int clutter = 0;  // fifths of a gain byte
};
