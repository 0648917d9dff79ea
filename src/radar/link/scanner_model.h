#pragma once

#include "radar/radar_settings.h"

/** What a kind of scanner can do. As it starts, it is the unknown one, which can do nothing. */
struct tScannerModel {
  static constexpr int kNoSteps = -1;  // the control is not there

  const char* name = "Unknown";
  /** By tRadarLevel. */
  std::array<int, kRadarLevelCount> steps = {kNoSteps, kNoSteps, kNoSteps,
                                             kNoSteps, kNoSteps, kNoSteps};
  float minRangeNm = 0, maxRangeNm = 0;  // 0: not known, so any range may do
  bool hasTransmitOffZone = false;
  bool hasAntennaPark = false;
  bool hasTrails = false;

  /** By the number that a scanner tells. */
  static tScannerModel OfCode(int code);

  /** The same one, if the model has it. */
  float NearestRange(float nauticalMiles) const;
  /** The next of kRadarRanges that the model has. */
  float StepRange(float nauticalMiles, bool down) const;
  /** Of its steps; 0 without any. */
  int Percent(tRadarLevel level, int value) const;
};
