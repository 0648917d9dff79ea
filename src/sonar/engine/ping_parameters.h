#pragma once

#include "sonar/sonar_settings.h"

/** How the transducer sends and listens. */
struct tPingParameters {
  int pulseLength = 300;
  int periodMs = 200;
  int pulseSecondWord = 150;
  /** 0 to 3: so many parts of what the pings before heard are mixed with one of the newest. */
  int persistence = 0;
  int sampleInterval = 20;
  int depthClass = 0;
  float rangeInUse = 0;  // feet
  int outputLevel = 0;
};

/** What the next ping has to go by, beside the settings. */
struct tPingCircumstances {
  tFrequency frequency = k200kHz;
  float expectedDepth = 0;  // feet
  int pulseColumn = 0;      // 0 to kLongestPulseColumn: longer pulses get through more noise
  bool isPlayed = false;
  bool alternates = false;
  bool mayHurry = false;  // the fastest rate is for the page that shows both frequencies
  int fixedPeriodMs = 0;  // holds with tSonarTestOptions::fixedPeriod
};

constexpr int kLongestPulseColumn = 5;

tPingParameters ComputePingParameters(const tSonarSettings& settings,
                                      const tPingCircumstances& now);

int PersistenceOf(tFrequency frequency, int depthClass, int pulseColumn);
